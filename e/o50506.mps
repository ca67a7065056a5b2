NAME          
ROWS
 N  1
 E  2
COLUMNS
    X0        1         -373.44
    X0        2         -0.732
    X1        1         80.4
    X1        2         1.422
    X2        1         -2007.2400000000002
    X2        2         0.283
    X3        1         -72
RHS
    RHS       1         -36
    RHS       2         -3.662
BOUNDS
 LO BND       X0        -7
 UP BND       X0        4
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        1936.9088000000002
    X0        X1        -417.00800000000004
    X1        X1        89.78
    X0        X2        10410.884800000002
    X1        X2        -2241.418
    X2        X2        55958.505800000006
    X0        X3        373.44
    X1        X3        -80.4
    X2        X3        2007.2400000000002
    X3        X3        72
ENDATA
