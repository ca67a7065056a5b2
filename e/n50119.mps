NAME          
ROWS
 N  1
 E  2
COLUMNS
    X0        1         73044386200
    X0        2         -0.125
    X1        1         2349262000
    X1        2         -0.747
    X2        1         -22410112000
RHS
    RHS       1         -58290070250
    RHS       2         0.357
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        183682271200
    X0        X1        -29905024000
    X1        X1        34509730000
    X0        X2        -27605318400
    X1        X2        21050326000
    X2        X2        18060546000
ENDATA
