NAME          
ROWS
 N  1
 L  2
 L  3
 L  4
COLUMNS
    X1        1         -32.4
    X1        2         0.601
    X1        3         -0.348
    X1        4         0.825
    X3        1         -3691.36
    X3        3         -0.283
    X3        4         0.322
    X0        1         -24
    X0        2         0.59
    X0        4         0.64
    X2        1         28
    X2        2         -0.556
RHS
    RHS       1         -182.9
    RHS       2         -1.837
    RHS       3         -3.005
    RHS       4         3.329
BOUNDS
 FR BND       X1
 FR BND       X3
 FR BND       X0
 FR BND       X2
QUADOBJ
    X1        X1        4
    X1        X3        457.6
    X3        X3        52363.12
    X3        X0        -8.8
    X0        X0        8
    X3        X2        -10
    X2        X2        25
ENDATA
