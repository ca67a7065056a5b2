NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         34285894800
    X1        1         -1.6e+07
    X2        1         -238180000
    X3        1         -3483095600
RHS
    RHS       1         -8334640400
    RHS       2         9
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X3
QUADOBJ
    X0        X0        71487753800
    X0        X1        2.4e+07
    X1        X1        4e+06
    X0        X2        1429080000
    X1        X2        238180000
    X2        X2        28364856200
    X0        X3        -6869348600
    X1        X3        44360000
    X2        X3        5282832400
    X3        X3        1697569000
QCMATRIX   2
    X0        X0        1
    X3        X3        1
ENDATA
