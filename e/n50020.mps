NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         0.0029034879999999996
    X0        2         -0.611
RHS
    RHS       1         -0.042238590099999994
    RHS       2         0.512
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        0.00168681
ENDATA
