NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X0        1         1823384000
    X0        2         -0.621
    X1        1         -11912862000
RHS
    RHS       1         23154834993
    RHS       2         -1.186
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -32873872400
    X0        X1        -134080000
    X1        X1        -146327901700
ENDATA
