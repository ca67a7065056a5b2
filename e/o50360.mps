NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X0        1         144
    X0        2         -1.201
    X0        3         -0.649
RHS
    RHS       1         -82
    RHS       2         2.356
    RHS       3         0.637
BOUNDS
QUADOBJ
    X0        X0        128
ENDATA
