NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         0.09690533999999999
    X1        1         -6434.098842780001
RHS
    RHS       1         -0.033351473300000004
    RHS       2         8
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        5.14e-05
    X0        X1        -179.999964
    X1        X1        12149997084.000216
QCMATRIX   2
    X0        X0        1
    X1        X1        1
ENDATA
