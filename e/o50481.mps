NAME          
ROWS
 N  1
 L  2
 G  3
 L  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -3189380500
    X0        2         -0.158
    X0        3         0.532
    X1        1         -419243200
    X1        2         0.179
    X1        3         0.116
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -35869168400
    RHS       2         3.586
    RHS       3         -4.693
    RHS       4         10
BOUNDS
 PL BND       X0
 LO BND       X1        -1
 UP BND       X1        8
QUADOBJ
    X0        X0        474608800
    X0        X1        913552000
    X1        X1        62621904000
QCMATRIX   4
    X0        X0        1
    X1        X1        1
ENDATA
