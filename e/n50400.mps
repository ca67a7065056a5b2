NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -8140851000
    X0        2         -1.35
    X1        1         -2260562000
    X1        2         -0.324
    X2        1         -48724777300
RHS
    RHS       1         -73531276330
    RHS       2         -2.635
BOUNDS
 FR BND       X1
QUADOBJ
    X0        X0        38766696900
    X0        X1        -40263000
    X1        X1        29452120400
    X0        X2        358614000
    X1        X2        -597976000
    X2        X2        56611500300
ENDATA
