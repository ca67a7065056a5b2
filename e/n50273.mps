NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
 E  4
COLUMNS
    X0        1         184.02000000000004
    X0        4         0.025
    X1        2         -0.282
    X1        3         1.496
    X1        4         0.347
    X2        3         -0.842
RHS
    RHS       1         -26.973000000000006
    RHS       2         -3.492
    RHS       3         2.177
    RHS       4         -1.42
BOUNDS
 LO BND       X1        -8
 UP BND       X1        4
 UP BND       X2        7
QUADOBJ
    X0        X0        599.4
ENDATA
