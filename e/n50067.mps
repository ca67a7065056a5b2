NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -15939.196
    MARKER    'MARKER'                 'INTORG'
    X1        1         1795.956
    X1        2         1.286
    X3        1         -60.00000000000006
    X3        2         -0.771
    X2        1         -61150.47
    X2        2         -0.146
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -33889.1588
    RHS       2         -4.017
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X2
QUADOBJ
    X0        X0        21708.605
    X0        X1        -2001.8600000000001
    X1        X1        363.17
    X0        X3        983.7
    X1        X3        -72.78
    X3        X3        432.24
    X0        X2        -39.96000000000001
    X1        X2        776.6
    X3        X2        -108.57999999999998
    X2        X2        75604.229
ENDATA
