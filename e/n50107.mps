NAME          
ROWS
 N  1
 L  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         0.7782
    X2        1         -0.0064
    MARKER    'MARKER'                 'INTEND'
    X4        1         0.032
    MARKER    'MARKER'                 'INTORG'
    X5        1         -0.70468
    MARKER    'MARKER'                 'INTEND'
    X0        1         0
    MARKER    'MARKER'                 'INTORG'
    X3        1         0
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -2
    RHS       2         15
BOUNDS
 PL BND       X1
 PL BND       X2
 FR BND       X4
 LO BND       X5        -1
 UP BND       X5        8
 LO BND       X0        -7
 UP BND       X0        5
 LO BND       X3        -2
 UP BND       X3        3
QUADOBJ
    X1        X1        0.15139881
    X1        X2        -0.0012451200000000002
    X2        X2        1.024e-05
    X1        X4        0.0062256
    X2        X4        -5.1200000000000004e-05
    X4        X4        0.000256
    X1        X5        -0.13709549399999998
    X2        X5        0.001127488
    X4        X5        -0.00563744
    X5        X5        0.1241434756
QCMATRIX   2
    X5        X5        1
    X0        X0        1
ENDATA
