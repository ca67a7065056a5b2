* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 G  3
COLUMNS
    X1        1         -1225.2763762528914
    X2        1         -3910.0731418658443
    X2        3         1.313
RHS
    RHS       1         -32474.257283073926
    RHS       3         -2.0471858134155743
BOUNDS
 FR BND       X1
 FR BND       X2
QUADOBJ
    X1        X1        23.119999999999997
    X1        X2        73.78
    X2        X2        235.445
ENDATA
