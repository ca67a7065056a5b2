NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -32.4
    X1        1         78.91199999999999
RHS
    RHS       1         -28388.108600000003
    RHS       2         43
BOUNDS
QUADOBJ
    X0        X0        131.22
    X1        X1        609.296
QCMATRIX   2
    X0        X0        1
    X1        X1        1
ENDATA
