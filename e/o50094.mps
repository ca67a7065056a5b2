NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         3946.4197599999998
    X0        2         0.339
RHS
    RHS       1         -150.44392
    RHS       2         -0.854
BOUNDS
 LO BND       X0        -1
 UP BND       X0        6
QUADOBJ
    X0        X0        113574.38244
ENDATA
