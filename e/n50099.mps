NAME          
ROWS
 N  1
 G  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         63.510000000000005
    X0        2         0.843
    X2        1         -6060.6
    X2        2         -0.634
    X1        2         1.067
    X3        2         -0.254
    X4        1         0
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -4.5
    RHS       2         -0.969
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
 FR BND       X3
 FR BND       X4
QUADOBJ
    X0        X0        448.16890000000006
    X0        X2        -42767.634000000005
    X2        X2        4081208.04
ENDATA
