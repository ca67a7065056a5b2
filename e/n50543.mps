NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         6569.119999999999
    X0        2         1.493
    X1        1         1395400.96984
    X1        2         -0.115
    X1        3         0.559
RHS
    RHS       1         24309.62228
    RHS       2         0.645
    RHS       3         -1.262
BOUNDS
QUADOBJ
    X0        X0        -3127.8816
    X0        X1        -424240.5296
    X1        X1        -103817346.77336001
ENDATA
