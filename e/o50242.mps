NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X0        1         -0.002755190999999999
    X0        2         1.052
RHS
    RHS       1         -0.007078345
    RHS       2         4.165
    RHS       3         24
BOUNDS
QUADOBJ
    X0        X0        0.2073137009
QCMATRIX   3
    X0        X0        2
ENDATA
