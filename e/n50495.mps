NAME          
ROWS
 N  1
 G  2
 L  3
 G  4
COLUMNS
    X0        1         2494.8399999999997
    X0        2         -1.403
    X0        3         -1.156
    X0        4         0.747
RHS
    RHS       1         -2037.3899999999999
    RHS       2         -3.027
    RHS       3         4.421
    RHS       4         -3.012
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        53123.363600000004
ENDATA
