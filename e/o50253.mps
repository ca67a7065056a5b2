NAME          
ROWS
 N  1
 L  2
COLUMNS
    X1        1         -1516.372
    X3        1         3788.4300000000003
    X0        2         1.202
    X2        2         0.864
    X4        2         -0.154
RHS
    RHS       1         -38789.73477
    RHS       2         3.014
BOUNDS
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        29.6
    X1        X3        -74
    X3        X3        185
ENDATA
