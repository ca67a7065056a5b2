NAME          
ROWS
 N  1
 G  2
COLUMNS
    X1        1         154845044900
    X0        1         -4146764000
    X0        2         0.857
RHS
    RHS       1         -94245860630
    RHS       2         0.245
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        561878101060
    X1        X0        -2285860000
    X0        X0        7732394100
ENDATA
