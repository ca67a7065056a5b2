NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -0.0015416119999999997
RHS
    RHS       1         -0.000304368
    RHS       2         18
BOUNDS
QUADOBJ
    X0        X0        0.03689703259999999
QCMATRIX   2
    X0        X0        2
ENDATA
