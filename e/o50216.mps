NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X1        1         -19.797467712
    X1        2         -0.192
    X2        1         -19.795880699999998
    X2        2         -0.536
    X0        1         -8.3e-05
RHS
    RHS       1         8.044999999956559e-05
    RHS       2         -1.11
    RHS       3         17
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        -16322389.594292829
    X1        X2        -16321969.739551784
    X2        X2        -16321549.9040962
    X1        X0        -20.2009112
    X2        X0        -20.199931
    X0        X0        -5e-05
QCMATRIX   3
    X2        X2        1
    X0        X0        1
ENDATA
