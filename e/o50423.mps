NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -177.8
    X1        1         -14
    X2        1         -171
    X2        2         0.612
RHS
    RHS       1         -82
    RHS       2         4.214
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        286.82
    X0        X1        110.60000000000001
    X1        X1        98
    X0        X2        171
    X2        X2        180.5
ENDATA
