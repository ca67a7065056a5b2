NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 E  3
COLUMNS
    X0        1         390400000
    X0        2         0.012
    X0        3         -0.744
    X1        3         0.626
RHS
    RHS       1         140319993
    RHS       2         0.032
    RHS       3         3.416
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -12193040000
ENDATA
