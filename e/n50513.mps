NAME          
ROWS
 N  1
 E  2
 G  3
 G  4
COLUMNS
    X0        1         -0.006952000000000001
    X0        2         -0.484
    X0        3         -0.379
    X0        4         0.07
    X1        1         -0.007
    X2        1         -5e-04
    X2        2         1.025
RHS
    RHS       1         -3.2e-05
    RHS       2         -3.293
    RHS       3         -4.694
    RHS       4         -4.573
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        3.6e-05
ENDATA
