NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 G  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         83.21040000000002
    X0        2         0.671
    X0        3         -0.816
    MARKER    'MARKER'                 'INTEND'
    X1        1         162891.62000000005
    X1        2         -0.318
RHS
    RHS       1         122.553
    RHS       2         -3.732
    RHS       3         -1.387
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -102994.73296
    X0        X1        35199401.792
    X1        X1        -19036206025.4
ENDATA
