NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -13506.790000000005
    X0        2         0.815
RHS
    RHS       1         5027.395699999999
    RHS       2         0.182
BOUNDS
 LO BND       X0        -9
 UP BND       X0        3
QUADOBJ
    X0        X0        -75145.58420000001
ENDATA
