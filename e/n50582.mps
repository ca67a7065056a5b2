NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X0        1         -1443.17
    X0        2         1.311
    X0        3         1.333
    X2        1         8
    X2        2         -1.232
    X2        3         1.057
    X3        1         -40
    X3        2         -0.117
    X3        3         -1.452
    X4        1         42
    X4        2         1.447
    X4        3         -0.543
    X1        2         1.103
    X5        3         -0.531
RHS
    RHS       1         -32
    RHS       2         2.802
    RHS       3         -2.527
BOUNDS
 LO BND       X0        -3
 UP BND       X0        5
 FR BND       X5
QUADOBJ
    X0        X0        29821.8361
    X0        X2        -172.69
    X2        X2        1
    X0        X3        863.45
    X2        X3        -5
    X3        X3        25
    X0        X4        -863.45
    X2        X4        5
    X3        X4        -25
    X4        X4        25
ENDATA
