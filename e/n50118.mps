NAME          
ROWS
 N  1
 G  2
COLUMNS
    X4        1         2986.0454
    X0        1         2
    X0        2         1.041
    X1        1         -32.22
    X1        2         1.064
    X2        1         -2.9
    X2        2         -0.48
    X3        1         117.27
RHS
    RHS       1         -129.29700000000003
    RHS       2         4.034
BOUNDS
 FR BND       X4
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
QUADOBJ
    X4        X4        30970.05114
    X4        X0        -3.2
    X0        X0        4
    X4        X1        51.552
    X0        X1        -64.44
    X1        X1        1038.1283999999998
    X4        X2        4.64
    X0        X2        -5.8
    X1        X2        93.43799999999999
    X2        X2        8.41
    X4        X3        1.6
    X0        X3        -2
    X1        X3        32.22
    X2        X3        2.9
    X3        X3        1
ENDATA
