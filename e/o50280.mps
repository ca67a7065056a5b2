NAME          
ROWS
 N  1
 L  2
 E  3
 L  4
COLUMNS
    X0        1         4349.633
    X0        2         0.813
    X0        3         -1.112
    X0        4         0.298
    X1        1         -6910.705
    X1        2         -0.659
    X1        3         -0.934
RHS
    RHS       1         -7505.63
    RHS       2         0.27
    RHS       3         -4.848
    RHS       4         1.194
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        10203.3538
    X0        X1        -17458.028000000002
    X1        X1        30767.2425
ENDATA
