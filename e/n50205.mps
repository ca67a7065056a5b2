NAME          
ROWS
 N  1
 L  2
 G  3
COLUMNS
    X1        1         16999624200
    X1        2         -0.58
    X2        1         27388479200
    X2        3         0.487
    X0        1         936292000
RHS
    RHS       1         -4967001200
    RHS       2         3.957
    RHS       3         -4.489
BOUNDS
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        74238492200
    X1        X2        55105272600
    X2        X2        267800580100
    X1        X0        644330000
    X2        X0        3590424000
    X0        X0        286584000
ENDATA
