NAME          
ROWS
 N  1
 G  2
 G  3
 L  4
COLUMNS
    X0        1         -0.0016403799999999999
    X0        3         -1.114
    X0        4         -0.547
    X1        1         -0.00186116
    X1        2         -1.235
    X1        4         0.693
RHS
    RHS       1         -0.019184239999999998
    RHS       2         -3.898
    RHS       3         3.21
    RHS       4         1.261
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        0.027457617799999997
    X0        X1        0.0012420019999999999
    X1        X1        0.0001426
ENDATA
