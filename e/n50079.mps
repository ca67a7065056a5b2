NAME          
ROWS
 N  1
 E  2
COLUMNS
    X0        1         -312.19
    X0        2         -0.722
    X1        1         -41758.752
    X1        2         1.094
    MARKER    'MARKER'                 'INTORG'
    X3        1         -34966.132
    X3        2         -0.393
    X4        1         55886.8
    X4        2         1.111
    MARKER    'MARKER'                 'INTEND'
    X2        1         0
RHS
    RHS       1         -245.24000000000004
    RHS       2         -0.05
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X2
QUADOBJ
    X0        X0        133.22
    X0        X1        -28685.8
    X1        X1        51864468.14336
    X0        X3        -27508.985999999997
    X1        X3        48646430.10959999
    X3        X3        45686011.6078
    X0        X4        -28635.1
    X1        X4        16305300
    X3        X4        16055379.08
    X4        X4        16370216
ENDATA
