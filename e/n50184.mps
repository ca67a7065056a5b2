NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -477.708
    X0        2         0.438
    X0        3         -1.298
    X2        1         -197795.532
    X2        2         1.453
    X2        3         -0.732
    X1        2         0.83
RHS
    RHS       1         -18.68
    RHS       2         -4.973
    RHS       3         -4.112
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        11787.444899999999
    X0        X2        4880604.752099999
    X2        X2        2020819859.4608998
ENDATA
