NAME          
ROWS
 N  1
 L  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -521062000
    MARKER    'MARKER'                 'INTEND'
    X1        1         543221200
    MARKER    'MARKER'                 'INTORG'
    X3        1         -88212220
    MARKER    'MARKER'                 'INTEND'
    X2        1         -15028165200
RHS
    RHS       1         -6409894801
    RHS       2         37
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X2
QUADOBJ
    X0        X0        405740000
    X0        X1        -210250000
    X1        X1        39375285000
    X0        X3        1341136000
    X1        X3        -1494440000
    X3        X3        4759113600
    X0        X2        1271862000
    X1        X2        -9137275000
    X3        X2        814200000
    X2        X2        55539113800
QCMATRIX   2
    X0        X0        1
    X3        X3        1
ENDATA
