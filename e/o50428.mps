NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X0        1         216.34
    X0        2         1.479
RHS
    RHS       1         -74.21800000000002
    RHS       2         -2.747
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        635.6
ENDATA
