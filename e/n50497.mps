NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X0        1         453.684
    X1        1         8512.1724
    X2        1         -5923.2276
    X3        1         -176.76
    X5        1         471.36
    X4        1         0
RHS
    RHS       1         1728.7832
    RHS       2         47
BOUNDS
 FR BND       X0
 FR BND       X2
 LO BND       X5        -2
 UP BND       X5        6
 FR BND       X4
QUADOBJ
    X0        X0        -59.290000000000006
    X0        X1        -1112.419
    X1        X1        -20871.5809
    X0        X2        774.081
    X1        X2        14523.5691
    X2        X2        -10106.2809
    X0        X3        23.1
    X1        X3        433.40999999999997
    X2        X3        -301.59000000000003
    X3        X3        -9
    X0        X5        -61.6
    X1        X5        -1155.76
    X2        X5        804.24
    X3        X5        24
    X5        X5        -64
QCMATRIX   2
    X0        X0        1
    X5        X5        1
ENDATA
