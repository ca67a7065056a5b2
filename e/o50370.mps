NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    X1        1         -89982.2
    X1        2         0.413
    X1        3         -0.74
    X0        1         -128
    X0        4         1.029
RHS
    RHS       1         -65
    RHS       2         -1.301
    RHS       3         2.428
    RHS       4         -2.831
BOUNDS
 LO BND       X0        -8
 UP BND       X0        8
QUADOBJ
    X1        X1        4048398158.4199996
    X0        X0        128
ENDATA
