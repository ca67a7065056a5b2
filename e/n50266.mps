NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         6.72e-05
    X0        2         0.676
RHS
    RHS       1         -8.819999999999999e-06
    RHS       2         -2.062
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        0.000256
ENDATA
