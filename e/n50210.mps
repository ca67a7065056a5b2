NAME          
ROWS
 N  1
 L  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -69.47999999999999
    X1        1         142.01600000000002
    MARKER    'MARKER'                 'INTEND'
    X2        1         -39.359999999999985
    MARKER    'MARKER'                 'INTORG'
    X3        1         497.536
    MARKER    'MARKER'                 'INTEND'
    X4        1         1895.776
RHS
    RHS       1         -90.03999999999999
    RHS       2         8
BOUNDS
 PL BND       X0
 LO BND       X1        -9
 UP BND       X1        7
 FR BND       X2
 LO BND       X3        -5
 UP BND       X3        6
 LO BND       X4        -2
 UP BND       X4        4
QUADOBJ
    X0        X0        26.82
    X0        X1        65.268
    X1        X1        196.82320000000004
    X0        X2        -49.080000000000005
    X1        X2        -113.51199999999999
    X2        X2        90.74000000000001
    X0        X3        729.378
    X1        X3        1642.1971999999998
    X2        X3        -1355.462
    X3        X3        20299.781199999998
    X0        X4        -438.7720000000001
    X1        X4        134.01920000000004
    X2        X4        991.5460000000002
    X3        X4        -16151.025800000001
    X4        X4        45290.10340000001
QCMATRIX   2
    X0        X0        1
    X4        X4        1
ENDATA
