NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         45768167200
    X0        3         0.243
    X1        1         -6607246090
    X1        2         -1.28
RHS
    RHS       1         -16967924200
    RHS       2         -1.536
    RHS       3         1.006
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        66664707200
    X0        X1        -3962160000
    X1        X1        123939946800
ENDATA
