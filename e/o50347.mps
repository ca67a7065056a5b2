NAME          
ROWS
 N  1
 E  2
 G  3
 L  4
COLUMNS
    X0        1         8.4e+07
    X0        2         0.343
    X0        4         -0.645
    X1        1         58800000
    X1        2         1.414
    X1        3         1.171
    X1        4         1.254
RHS
    RHS       1         -1.8e+07
    RHS       2         4.734
    RHS       3         -1.8
    RHS       4         -3.567
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        1.96e+08
    X0        X1        137200000
    X1        X1        96040000
ENDATA
