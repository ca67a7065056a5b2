NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X0        1         0.0139739394
RHS
    RHS       1         -6.85880392883
    RHS       2         32
BOUNDS
QUADOBJ
    X0        X0        -0.0151765372
QCMATRIX   2
    X0        X0        2
ENDATA
