NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X1        1         0.00016199999999999998
    X1        2         0.906
RHS
    RHS       1         -6.999919
    RHS       2         2.349
BOUNDS
 LO BND       X1        -3
 UP BND       X1        2
QUADOBJ
    X1        X1        -0.00016199999999999998
ENDATA
