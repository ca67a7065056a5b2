NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         722288710
    X0        2         -0.976
    X0        3         -0.33
    X1        1         -16378959600
    X1        2         1.361
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -40857020950
    RHS       2         1.817
    RHS       3         0.301
BOUNDS
 PL BND       X0
 LO BND       X1        -1
 UP BND       X1        4
QUADOBJ
    X0        X0        226980001
    X0        X1        -823376000
    X1        X1        7837561000
ENDATA
