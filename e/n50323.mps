NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X2        1         -6002720000
    X2        2         -1.118
    X1        1         1237280000
    X1        2         -0.717
    MARKER    'MARKER'                 'INTORG'
    X0        1         5541760000
    X0        2         -1.074
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         2734752193
    RHS       2         3.126
BOUNDS
 UP BND       X2        8
 LO BND       X1        -6
 UP BND       X1        5
 PL BND       X0
QUADOBJ
    X2        X2        -27865600000
    X2        X1        -14847360000
    X1        X1        -12929576000
    X0        X0        -119965249600
ENDATA
