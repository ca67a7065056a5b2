NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X0        1         -364418000
    X0        2         1.453
RHS
    RHS       1         -28690555600
    RHS       2         1.66
    RHS       3         6
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        18118432201
QCMATRIX   3
    X0        X0        2
ENDATA
