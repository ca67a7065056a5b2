NAME          
ROWS
 N  1
 L  2
 L  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         -4468.86
    X1        2         -1.236
    X1        3         -0.29
    MARKER    'MARKER'                 'INTEND'
    X0        1         0
RHS
    RHS       1         -114.783
    RHS       2         3.719
    RHS       3         -1.354
BOUNDS
 LO BND       X1        -7
 UP BND       X1        5
 FR BND       X0
QUADOBJ
    X1        X1        29986050.6
ENDATA
