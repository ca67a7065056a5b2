NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -9784.5256
    X0        2         -1.042
    X0        3         0.856
    MARKER    'MARKER'                 'INTEND'
    X1        1         -973.2800000000001
    X1        2         -1.071
    X1        3         1.269
    MARKER    'MARKER'                 'INTORG'
    X2        1         -98201.29696000002
    X2        3         -0.665
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -88348.36588000001
    RHS       2         -4.926
    RHS       3         4.058
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        246984.66976000002
    X0        X1        -16
    X1        X1        12.42
    X0        X2        -5076.596
    X1        X2        510.8
    X2        X2        65820.49936
ENDATA
