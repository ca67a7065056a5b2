NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -3970.238
    X0        2         0.507
    X0        3         -1.014
RHS
    RHS       1         -176003.22709999996
    RHS       2         2.243
    RHS       3         0.49
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        7053.288200000001
ENDATA
