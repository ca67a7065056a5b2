NAME          
ROWS
 N  1
 G  2
 G  3
 L  4
COLUMNS
    X0        1         7707.8972
    X0        2         -0.548
    X0        3         0.602
    X1        1         -16314.204200000006
RHS
    RHS       1         -54700.58968000001
    RHS       2         -3.548
    RHS       3         2.899
    RHS       4         47
BOUNDS
 FR BND       X1
QUADOBJ
    X0        X0        132247.4836
    X0        X1        3877.816
    X1        X1        61178.76660000001
QCMATRIX   4
    X0        X0        1
    X1        X1        1
ENDATA
