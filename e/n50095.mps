NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X1        1         -735662.9239999999
    X1        2         -1.471
    X1        3         -0.24
    X0        1         100.8
    X0        2         -0.559
RHS
    RHS       1         31643.684100000002
    RHS       2         3.684
    RHS       3         4.404
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        -20408078.89
    X1        X0        28252
    X0        X0        -98
ENDATA
