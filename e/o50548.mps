NAME          
ROWS
 N  1
 E  2
 L  3
COLUMNS
    X1        1         5200000
    X1        2         0.812
    X1        3         -0.342
    X2        1         -3800000
    X2        2         -0.022
    X2        3         0.185
    X4        1         3e+06
    X4        3         -0.291
    X0        2         -0.375
    X3        3         -0.836
RHS
    RHS       1         -1e+06
    RHS       2         4.496
    RHS       3         2.008
BOUNDS
 FR BND       X2
QUADOBJ
    X1        X1        13520000
    X1        X2        -9880000
    X2        X2        7220000
    X1        X4        7800000
    X2        X4        -5700000
    X4        X4        4500000
    X4        X0        0.5
ENDATA
