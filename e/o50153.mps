NAME          
ROWS
 N  1
 G  2
COLUMNS
    X2        1         -72
    X2        2         1.099
    X3        1         -67.2
    X3        2         -0.664
    X0        1         -3489.84
    X0        2         0.918
    X1        1         -2735.28
    X1        2         1.227
    X5        1         0
RHS
    RHS       1         -178
    RHS       2         -2.067
BOUNDS
 FR BND       X0
 FR BND       X5
QUADOBJ
    X2        X2        162
    X2        X3        151.20000000000002
    X3        X3        141.12
    X0        X0        37589.454399999995
    X0        X1        29462.004800000002
    X1        X1        23091.841600000003
ENDATA
