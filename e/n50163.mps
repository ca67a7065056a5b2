* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 G  2
COLUMNS
    X1        1         -563925200000
    X1        2         -1.418
RHS
    RHS       1         -363704504493416.8
    RHS       2         -27.442
BOUNDS
 FR BND       X1
QUADOBJ
    X1        X1        765270000
ENDATA
