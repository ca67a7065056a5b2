NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X2        1         2361672000
    X2        2         -0.701
    X2        3         0.581
    X0        1         125423959200
    X1        1         -8842312800
    X1        3         -0.596
RHS
    RHS       1         -77149563600
    RHS       2         -1.822
    RHS       3         0.433
BOUNDS
 FR BND       X2
 FR BND       X0
 FR BND       X1
QUADOBJ
    X2        X2        33335077000
    X2        X0        17723419400
    X0        X0        218330852600
    X2        X1        41479054800
    X0        X1        8178658000
    X1        X1        114938264200
ENDATA
