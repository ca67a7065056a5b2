NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         295.364
    X1        1         461.05600000000004
    X2        2         1.094
RHS
    RHS       1         -1297.4404000000002
    RHS       2         -4.06
BOUNDS
 FR BND       X1
QUADOBJ
    X0        X0        33.62
    X0        X1        52.48
    X1        X1        81.92000000000002
ENDATA
