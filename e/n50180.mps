NAME          
ROWS
 N  1
 G  2
 L  3
 L  4
COLUMNS
    X1        1         -8084962120
    X1        3         0.369
    X2        1         411960000
    X2        2         -0.473
    X3        1         -7605835320
    X3        2         -0.461
    X3        3         0.96
    X0        1         53002000
    X0        4         0.64
RHS
    RHS       1         -731496401
    RHS       2         -0.577
    RHS       3         2.851
    RHS       4         -1.597
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        46057326400
    X1        X2        -2486080000
    X2        X2        4.27e+08
    X1        X3        47709218400
    X2        X3        -2147780000
    X3        X3        122185160400
    X1        X0        -82320000
    X2        X0        25500000
    X3        X0        1414430000.5
    X0        X0        172250000
ENDATA
