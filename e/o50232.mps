NAME          
ROWS
 N  1
 G  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -3926.2324
    X0        2         1.17
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -7734.1686
    RHS       2         0.612
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        33736.85604
ENDATA
