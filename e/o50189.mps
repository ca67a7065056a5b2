NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 L  3
 L  4
COLUMNS
    X0        1         2.22
    X0        2         -0.418
    X0        3         0.67
    X0        4         0.645
RHS
    RHS       1         -0.333
    RHS       2         4.583
    RHS       3         -1.832
    RHS       4         -0.835
BOUNDS
 LO BND       X0        -3
 UP BND       X0        6
QUADOBJ
    X0        X0        7.4
ENDATA
