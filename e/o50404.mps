NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         0.010766455500000001
    X0        2         0.183
RHS
    RHS       1         -0.024136726849999998
    RHS       2         3.085
BOUNDS
QUADOBJ
    X0        X0        0.0072695024999999995
ENDATA
