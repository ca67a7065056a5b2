NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         1860.2040000000002
    X0        2         -0.501
    X0        3         0.835
RHS
    RHS       1         -284.745
    RHS       2         -3.547
    RHS       3         -2.707
BOUNDS
QUADOBJ
    X0        X0        9949.672
ENDATA
