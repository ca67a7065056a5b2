NAME          
ROWS
 N  1
 G  2
 L  3
 E  4
COLUMNS
    X1        1         -2126855.118
    X1        3         1.105
    X1        4         -1.335
    X0        1         1073.343
    X0        2         0.158
    X0        3         -0.056
    X0        4         1.224
RHS
    RHS       1         -175.37499999999997
    RHS       2         2.032
    RHS       3         2.868
    RHS       4         3.819
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        26376477500.4172
    X1        X0        -10557952.379999999
    X0        X0        32641.593100000002
ENDATA
