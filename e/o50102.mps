NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 E  3
 G  4
COLUMNS
    X0        1         -466.24
    X0        2         0.314
    X0        4         -0.792
    X2        1         -15814.34
    X2        3         0.814
    X2        4         1.004
    X3        1         18717.840000000004
    X3        3         -0.753
    X3        4         -1.234
    X1        1         -598.4
    X1        4         -0.476
RHS
    RHS       1         7961.8
    RHS       2         2.471
    RHS       3         3.484
    RHS       4         4.552
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X3
 FR BND       X1
QUADOBJ
    X0        X0        -299.30600000000004
    X0        X2        4
    X2        X2        -16537.2562
    X0        X3        -260.83
    X2        X3        20299.5046
    X3        X3        -42544.924
    X0        X1        272.85
    X2        X1        -1054.556
    X3        X1        1316.798
    X1        X1        -326.69
ENDATA
