NAME          
ROWS
 N  1
 L  2
 G  3
 G  4
COLUMNS
    X0        1         33396.37330000001
    X0        2         0.252
    X0        3         -0.22
    X0        4         0.262
RHS
    RHS       1         -74548.95757000001
    RHS       2         -4.298
    RHS       3         2.078
    RHS       4         -2.876
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        14137.082300000002
ENDATA
