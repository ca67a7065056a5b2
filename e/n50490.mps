NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -1952.0159999999994
RHS
    RHS       1         -40312.66010000001
    RHS       2         1
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        124603.51419999999
QCMATRIX   2
    X0        X0        2
ENDATA
