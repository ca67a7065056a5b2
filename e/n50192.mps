NAME          
ROWS
 N  1
 L  2
 G  3
COLUMNS
    X0        1         -3691.4579999999996
    X0        2         0.633
    X0        3         -0.376
RHS
    RHS       1         -56478.498
    RHS       2         -4.042
    RHS       3         1.377
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        49985.470199999996
ENDATA
