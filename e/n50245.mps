NAME          
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    X0        1         -439560000
    X0        2         -0.75
    X0        3         -1.336
    X0        4         -0.16
    X1        1         2.7e+07
RHS
    RHS       1         -20250000
    RHS       2         2.826
    RHS       3         -3.127
    RHS       4         -2.147
BOUNDS
 LO BND       X1        -1
 UP BND       X1        9
QUADOBJ
    X0        X0        4770691200
    X0        X1        -293040000
    X1        X1        1.8e+07
ENDATA
