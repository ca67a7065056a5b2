NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
 L  4
COLUMNS
    X1        1         -56075381000
    X1        2         -1.214
    X1        3         0.325
    X0        1         -1137900000
    X0        2         -0.393
RHS
    RHS       1         80068627493
    RHS       2         2.892
    RHS       3         2.581
    RHS       4         6
BOUNDS
 LO BND       X1        -1
 UP BND       X1        5
 FR BND       X0
QUADOBJ
    X1        X1        -57235935300
    X1        X0        -915450000
    X0        X0        -117500000
QCMATRIX   4
    X1        X1        1
    X0        X0        1
ENDATA
