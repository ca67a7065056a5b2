NAME          
ROWS
 N  1
 G  2
 L  3
 G  4
COLUMNS
    X0        1         -1050.7
    X0        3         0.917
    X0        4         -0.548
    X1        1         106
    X1        3         1.421
    X1        4         -1.172
    MARKER    'MARKER'                 'INTORG'
    X2        1         -406.29999999999995
    X2        2         0.745
    X2        3         -0.012
    X2        4         -0.725
    X3        2         0.609
    X3        4         0.686
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -27
    RHS       2         1.192
    RHS       3         -3.972
    RHS       4         -3.122
BOUNDS
 FR BND       X0
 PL BND       X2
 PL BND       X3
QUADOBJ
    X0        X0        21543.9378
    X0        X1        -1922.06
    X1        X1        226
    X0        X2        8372.5222
    X1        X2        -737.9399999999999
    X2        X2        3255.2677999999996
ENDATA
