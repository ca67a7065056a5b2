NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         -153061.874
    X1        2         -1.04
    X0        1         17549.697999999997
    X2        1         -104854.45680000001
    X2        2         -0.592
    X2        3         1.375
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -9332.3258
    RHS       2         -0.326
    RHS       3         -3.795
BOUNDS
 FR BND       X1
 FR BND       X0
 FR BND       X2
QUADOBJ
    X1        X1        33116950.9036
    X1        X0        610169.0260000001
    X0        X0        43626.93320000001
    X1        X2        11556983.580000002
    X0        X2        18191.778
    X2        X2        10919506.1778
ENDATA
