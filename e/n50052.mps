* Variables that are not here, as the model fixes their values: 1
NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  3
 L  4
COLUMNS
    X1        1         -199674001
    X1        3         1.188
    X1        4         -0.366
    X2        1         -52594000
    X2        3         0.424
    X2        4         -1.267
    X3        1         22508400
    X3        3         0.652
RHS
    RHS       1         12525336416.043425
    RHS       3         -2.529716216216216
    RHS       4         1.1751786786786784
BOUNDS
 UP BND       X1        9
 LO BND       X3        -4
 UP BND       X3        8
QUADOBJ
    X1        X1        -69644255300
    X1        X2        268814000
    X2        X2        -381394000
    X1        X3        2478489000
    X2        X3        -26580000
    X3        X3        -106750000
ENDATA
