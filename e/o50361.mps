NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         1211002400
    X0        2         0.782
RHS
    RHS       1         -22947856720
    RHS       2         2.93
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        7736247760
ENDATA
