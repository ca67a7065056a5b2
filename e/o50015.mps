NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X1        1         -40765238.413699985
    X1        3         0.624
    MARKER    'MARKER'                 'INTORG'
    X0        1         129032.84399999997
    X0        2         1.233
    X0        3         0.012
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -74371.29315
    RHS       2         1.159
    RHS       3         1.232
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        30448983126.1353
    X1        X0        -15939516.2
    X0        X0        219284.06029999995
ENDATA
