NAME          
ROWS
 N  1
 G  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         438.36
    X0        2         -0.156
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -8
    RHS       2         -1.234
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        12010.9681
ENDATA
