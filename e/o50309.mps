NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -196.76
    X0        2         1.454
RHS
    RHS       1         -41
    RHS       2         4.862
BOUNDS
 LO BND       X0        -5
 UP BND       X0        6
QUADOBJ
    X0        X0        605.3018000000001
ENDATA
