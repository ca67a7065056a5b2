NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -257520000
    X0        2         0.176
    X0        3         0.027
RHS
    RHS       1         -280053003.7
    RHS       2         -4.036
    RHS       3         -1.471
BOUNDS
QUADOBJ
    X0        X0        118400000
ENDATA
