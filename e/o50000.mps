* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 L  3
 G  4
COLUMNS
    X1        1         1516401.5596
    X1        3         0.331
    X3        1         1511883.3731999998
    X2        3         0.38
RHS
    RHS       1         -1448.4338857142857
    RHS       3         2.615
    RHS       4         7.259360248447205
BOUNDS
 FR BND       X1
 FR BND       X3
 FR BND       X2
QUADOBJ
    X1        X1        4044769090.1298
    X1        X3        4032706087.8666
    X3        X3        4020679061.9521995
ENDATA
