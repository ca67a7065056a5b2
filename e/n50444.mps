NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
 L  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -632.7360000000001
    X0        2         0.164
    X0        3         -1.094
    X1        1         -1962376.648
    X2        1         -3173161.5867
    X2        3         -1.158
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         2154.59815
    RHS       2         -1.641
    RHS       3         -2.757
    RHS       4         38
BOUNDS
 PL BND       X0
 PL BND       X1
 LO BND       X2        -2
 UP BND       X2        9
QUADOBJ
    X0        X0        -31661.13
    X0        X1        -7971780.600000001
    X1        X1        -17006699805.4736
    X0        X2        -8778878
    X1        X2        -2020835154.24
    X2        X2        -8106932402.7409
QCMATRIX   4
    X0        X0        1
    X2        X2        1
ENDATA
