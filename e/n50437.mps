NAME          
ROWS
 N  1
 E  2
 G  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -11820000
    X0        2         1.213
    X0        3         -1.118
    MARKER    'MARKER'                 'INTEND'
    X1        1         65580000
    X1        2         -0.077
    X1        3         0.907
RHS
    RHS       1         -92570000
    RHS       2         -2.877
    RHS       3         2.352
BOUNDS
 PL BND       X0
 LO BND       X1        -5
 UP BND       X1        3
QUADOBJ
    X0        X0        1790000
    X0        X1        -9494000
    X1        X1        50433200
ENDATA
