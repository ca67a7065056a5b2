NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X1        1         3335482200
    X1        2         0.509
    X0        1         1602400000
RHS
    RHS       1         -102775979930
    RHS       2         2.236
    RHS       3         6
BOUNDS
 LO BND       X1        -3
 UP BND       X1        7
QUADOBJ
    X1        X1        139714000
    X0        X0        6.6e+07
QCMATRIX   3
    X1        X1        1
    X0        X0        1
ENDATA
