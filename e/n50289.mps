NAME          
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X2        1         -3950.55
    X2        2         1.057
    X2        3         0.398
    X2        4         0.861
    X3        1         -3634.74
    X3        2         -1.374
    X3        3         -0.367
    X0        2         -0.415
    X0        3         -0.325
    X0        4         -1.118
    X1        2         0.291
    X1        3         -0.761
    X4        4         0.662
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -113.63
    RHS       2         -0.181
    RHS       3         -0.443
    RHS       4         -1.259
BOUNDS
 PL BND       X2
 LO BND       X3        -9
 UP BND       X3        1
 LO BND       X0        -5
 UP BND       X0        3
 LO BND       X1        -6
 UP BND       X1        5
 LO BND       X4        -1
 UP BND       X4        4
QUADOBJ
    X2        X2        9633855.125
    X2        X3        8863717.35
    X3        X3        8155144.9799999995
ENDATA
