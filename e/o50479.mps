NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -47.6
    X0        2         0.307
RHS
    RHS       1         39.239999999999995
    RHS       2         -0.64
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        -24.5
ENDATA
