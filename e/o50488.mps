NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         7009.1844
    X0        2         -1.112
RHS
    RHS       1         -4097.2684
    RHS       2         0.757
BOUNDS
 LO BND       X0        -8
 UP BND       X0        6
QUADOBJ
    X0        X0        70207.09159999999
ENDATA
