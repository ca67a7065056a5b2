NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         91.18
    X0        2         1.264
RHS
    RHS       1         -75.773
    RHS       2         -3.36
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        57.4
ENDATA
