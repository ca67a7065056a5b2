NAME          
ROWS
 N  1
 E  2
 E  3
COLUMNS
    X0        1         -81848.22124000001
    X0        3         1.427
    MARKER    'MARKER'                 'INTORG'
    X1        1         246.2
    X1        3         -1.463
    X2        1         -6588.7544
    X2        2         -0.681
    X2        3         -1.249
    MARKER    'MARKER'                 'INTEND'
    X3        1         7120.584000000002
    X3        2         -0.821
RHS
    RHS       1         -67301.84917
    RHS       2         -4.445
    RHS       3         0.585
BOUNDS
 PL BND       X1
 PL BND       X2
 LO BND       X3        -2
 UP BND       X3        2
QUADOBJ
    X0        X0        92020.78124
    X0        X1        -57.39999999999999
    X1        X1        185.2
    X0        X2        -1472.6675999999993
    X1        X2        -89.13999999999999
    X2        X2        56744.504799999995
    X0        X3        44971.993200000026
    X1        X3        -410.60799999999995
    X2        X3        -12108.894
    X3        X3        72587.33580000002
ENDATA
