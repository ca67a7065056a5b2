NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         296.17
    X0        2         1.366
RHS
    RHS       1         -208.43000000000004
    RHS       2         -1.608
BOUNDS
QUADOBJ
    X0        X0        11020.074
ENDATA
