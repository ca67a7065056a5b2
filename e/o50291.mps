NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X1        1         6631.968
    X1        3         -1.305
    X0        1         -3.6
    X0        2         -0.359
    X0        3         -0.231
    X3        1         9
    X3        2         -0.071
    X3        3         0.941
    X2        1         0
RHS
    RHS       1         -2.5600000000000005
    RHS       2         1.855
    RHS       3         2.68
BOUNDS
 FR BND       X1
 FR BND       X0
 FR BND       X3
 FR BND       X2
QUADOBJ
    X1        X1        8590429.600199997
ENDATA
