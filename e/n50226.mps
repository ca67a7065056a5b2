NAME          
ROWS
 N  1
 L  2
COLUMNS
    X3        1         -11362.4
    X0        1         0
    X1        1         0
RHS
    RHS       1         -7.839999999999999
    RHS       2         49
BOUNDS
 FR BND       X1
QUADOBJ
    X3        X3        8233682
QCMATRIX   2
    X3        X3        1
    X0        X0        1
ENDATA
