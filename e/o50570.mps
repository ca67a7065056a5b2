NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -248.976
    X0        2         0.23
    X1        1         133.6
    X1        2         1.155
RHS
    RHS       1         -92.2
    RHS       2         3.676
BOUNDS
QUADOBJ
    X0        X0        488.6568
    X0        X1        -142.92
    X1        X1        106
ENDATA
