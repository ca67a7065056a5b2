NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -2693.1980000000003
    X0        2         -0.518
    X1        1         -130.36800000000005
    X1        2         0.14
    X1        3         -0.239
    MARKER    'MARKER'                 'INTEND'
    X2        1         -1609.0579999999998
    X2        3         -0.957
    X3        1         -43986.86980000001
    X3        2         -1.125
    MARKER    'MARKER'                 'INTORG'
    X4        1         5204.332
    X4        2         1.171
    X4        3         0.532
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -77667.0591
    RHS       2         2.376
    RHS       3         -0.245
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
QUADOBJ
    X0        X0        97583.3665
    X0        X1        5.719999999999999
    X1        X1        306.28000000000003
    X0        X2        12893.122000000001
    X1        X2        -2366.2880000000005
    X2        X2        34534.0082
    X0        X3        1308.838
    X1        X3        -2011.8519999999999
    X2        X3        -6944.971199999998
    X3        X3        103883.26740000001
    X0        X4        9731.666000000001
    X1        X4        974.92
    X2        X4        5060.671
    X3        X4        -4176.936000000001
    X4        X4        32935.9306
ENDATA
