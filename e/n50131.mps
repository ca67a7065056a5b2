NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         1893.2527999999993
    X1        1         -407.96799999999996
    X1        2         0.642
RHS
    RHS       1         -18642.0259
    RHS       2         1.214
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        27467.188800000004
    X0        X1        -5355.648000000001
    X1        X1        34281.4058
ENDATA
