NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X1        1         -630.000056
    X1        3         -1.181
    X0        2         1.331
    X0        3         -0.921
RHS
    RHS       1         -9.500049
    RHS       2         3.091
    RHS       3         1.485
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        4050000720.000032
ENDATA
