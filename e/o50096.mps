NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  2
 G  3
COLUMNS
    X0        1         441660000
    X0        3         -0.151
    X2        1         11277200160
    X2        2         -1.184
    X2        3         -0.081
    X1        1         35939727700
    X1        2         1.112
    X1        3         1.222
RHS
    RHS       1         17921178894
    RHS       2         -1.99
    RHS       3         1.068
BOUNDS
QUADOBJ
    X0        X0        -5236441800
    X0        X2        549318400
    X2        X2        -193020660160
    X0        X1        -1376220000
    X2        X1        -1103129600
    X1        X1        -77629646000
ENDATA
