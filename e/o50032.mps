NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -5441162000
    X0        2         -1.455
    X0        3         1.418
    X1        1         7084136000
    X1        2         -0.188
    X2        1         42676514800
RHS
    RHS       1         -40615654500
    RHS       2         -3.063
    RHS       3         -4.942
BOUNDS
 FR BND       X1
 LO BND       X2        -7
 UP BND       X2        3
QUADOBJ
    X0        X0        125401236200
    X0        X1        -74679205940
    X1        X1        121326978202
    X0        X2        -48537927800
    X1        X2        11093349740
    X2        X2        142762298800
ENDATA
