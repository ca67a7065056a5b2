NAME          
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    X0        1         -106800000
    X0        2         -1.314
    X0        3         -0.167
    X1        1         -451200000
    X1        2         -0.759
    X1        3         0.25
    X1        4         -0.522
    X2        1         -3.36e+08
    X2        4         -1.439
RHS
    RHS       1         -23760000
    RHS       2         4.233
    RHS       3         0.351
    RHS       4         3.419
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        316840000
    X0        X1        1338560000
    X1        X1        5655040000
    X0        X2        1723040000
    X1        X2        7279360000
    X2        X2        14572240000
ENDATA
