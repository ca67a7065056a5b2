NAME          
ROWS
 N  1
 G  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         381.8239999999995
    X0        2         -0.336
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -25376.0548
    RHS       2         2.692
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        223318.0384
ENDATA
