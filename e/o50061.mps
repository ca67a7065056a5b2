NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         1300708000
    X1        1         -231970000
    X2        1         -29975903400
    X2        2         0.06
RHS
    RHS       1         -38596354970
    RHS       2         -3.577
BOUNDS
QUADOBJ
    X0        X0        277420000
    X0        X1        360420000
    X1        X1        4363605000
    X0        X2        1729610000
    X1        X2        529700000
    X2        X2        55719063400
ENDATA
