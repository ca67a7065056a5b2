NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         0.004653695999999997
    X0        2         -0.596
RHS
    RHS       1         -0.06625818180000001
    RHS       2         -4.5
BOUNDS
QUADOBJ
    X0        X0        0.013244751
ENDATA
