NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -110.5
    X0        2         -0.619
    X0        3         -1.106
    MARKER    'MARKER'                 'INTORG'
    X2        1         625.1179999999999
    X2        2         1.365
    X1        1         898.8359999999999
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -53.18
    RHS       2         -2.776
    RHS       3         1.008
BOUNDS
 PL BND       X2
 PL BND       X1
QUADOBJ
    X0        X0        211.4
    X0        X2        -160.762
    X2        X2        52080.0258
    X0        X1        -877.28
    X2        X1        725.28
    X1        X1        8399.7356
ENDATA
