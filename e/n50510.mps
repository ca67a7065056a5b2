NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         15056.63428
    X0        2         -1.125
RHS
    RHS       1         -3506.0794300000002
    RHS       2         0.265
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        68263.36104
ENDATA
