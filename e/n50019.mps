NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -769104000
    X0        2         -0.563
    X0        3         -0.683
RHS
    RHS       1         24009993
    RHS       2         1.656
    RHS       3         1.87
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        -12318220801
ENDATA
