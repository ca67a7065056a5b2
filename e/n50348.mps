NAME          
ROWS
 N  1
 L  2
 G  3
 L  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -2941.7156
    X0        2         -0.874
    X0        3         1.449
    X0        4         0.181
    MARKER    'MARKER'                 'INTEND'
    X1        1         1239613.6954
    X1        2         -0.277
    X1        4         -0.411
RHS
    RHS       1         -98.117
    RHS       2         -0.56
    RHS       3         2.535
    RHS       4         -1.683
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        128792.24104000004
    X0        X1        -44088422.93636001
    X1        X1        17132093503.492739
ENDATA
