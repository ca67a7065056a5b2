NAME          
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    X1        1         -506160000
    X1        3         -0.277
    X2        1         -599400000
    X2        3         0.346
    X2        4         -0.307
    X0        2         -1.399
RHS
    RHS       1         -299700000
    RHS       2         -4.103
    RHS       3         -0.03
    RHS       4         4.937
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        427424000
    X1        X2        506160000
    X2        X2        599400000
ENDATA
