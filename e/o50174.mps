NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -1064.1679999999997
    X0        2         0.007
RHS
    RHS       1         263.8118
    RHS       2         0.133
BOUNDS
 LO BND       X0        -7
 UP BND       X0        5
QUADOBJ
    X0        X0        -59863.4916
ENDATA
