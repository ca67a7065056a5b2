NAME          
ROWS
 N  1
 L  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         0.0210531536
    X0        1         -0.00014547000000000003
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -0.016439707350000003
    RHS       2         13
BOUNDS
 PL BND       X1
 PL BND       X0
QUADOBJ
    X1        X1        0.09944543139999999
    X1        X0        -0.0017033
    X0        X0        8.3e-05
QCMATRIX   2
    X1        X1        1
    X0        X0        1
ENDATA
