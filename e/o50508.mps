NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  2
 G  3
COLUMNS
    X1        1         1493094.8400000003
    X1        2         1.175
    X0        1         5
    X0        2         0.661
    X0        3         -1.165
RHS
    RHS       1         -115.56
    RHS       2         4.021
    RHS       3         -4.364
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        12141507855.5138
ENDATA
