NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X0        1         5553.816000000001
    X0        2         1.256
    X0        3         0.589
RHS
    RHS       1         -431.5925
    RHS       2         -2.667
    RHS       3         -3.689
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        62901.1581
ENDATA
