NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -2651.687999999999
    X0        2         0.408
    X0        3         -1.118
RHS
    RHS       1         -519.8918
    RHS       2         0.798
    RHS       3         -0.791
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        83229.3408
ENDATA
