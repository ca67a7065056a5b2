NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X0        1         9225456000
    X1        1         -6810680000
RHS
    RHS       1         15161722193
    RHS       2         45
BOUNDS
QUADOBJ
    X0        X0        -143965271440
    X0        X1        -45620844000
    X1        X1        -57296645000
QCMATRIX   2
    X0        X0        1
    X1        X1        1
ENDATA
