NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         811.8720000000001
    X0        2         -0.881
    X2        1         676722.944
    X2        2         0.014
    X1        1         -690472.56
RHS
    RHS       1         -28665.725000000006
    RHS       2         2.861
BOUNDS
 FR BND       X0
 UP BND       X2        1
QUADOBJ
    X0        X0        78.74000000000001
    X0        X2        32286.4
    X2        X2        16287681.64
    X0        X1        12940.800000000001
    X1        X1        16353936
ENDATA
