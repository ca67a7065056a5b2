NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 E  3
 G  4
COLUMNS
    X4        1         -0.00026999999999999995
    X4        4         -0.359
    X5        1         -0.00017759999999999998
    X5        3         0.011
    X0        2         -0.528
    X0        3         0.145
    X0        4         0.845
    X1        4         -0.518
    X2        1         0
RHS
    RHS       1         -6.9998515
    RHS       2         3.034
    RHS       3         0.381
    RHS       4         -3.616
BOUNDS
 LO BND       X0        -3
 UP BND       X0        8
 FR BND       X2
QUADOBJ
    X4        X4        -0.00026136
    X4        X5        -0.000186
    X5        X5        -0.00014408000000000002
ENDATA
