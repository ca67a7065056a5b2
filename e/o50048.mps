NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X1        1         2610216000
    X2        1         13570575200
    X2        2         -0.991
    X0        1         2815500000
    X0        2         0.72
RHS
    RHS       1         47279925193
    RHS       2         2.603
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        -26916468300
    X1        X2        4033822500
    X2        X2        -6801152300
    X1        X0        -786300000
    X2        X0        -85248000
    X0        X0        -313020000
ENDATA
