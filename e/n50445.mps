NAME          
ROWS
 N  1
 L  2
 G  3
 L  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         3730.348
    X0        2         0.806
    X0        3         0.336
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -112398.00820000001
    RHS       2         1.811
    RHS       3         -0.423
    RHS       4         2
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        800.8800000000001
QCMATRIX   4
    X0        X0        2
ENDATA
