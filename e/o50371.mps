NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         21074.4698
    MARKER    'MARKER'                 'INTORG'
    X2        1         2128218.0520000006
    MARKER    'MARKER'                 'INTEND'
    X1        1         803757.8135000002
RHS
    RHS       1         -24599.24015
    RHS       2         38
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        53224.37859999999
    X0        X2        -18480434.1836
    X2        X2        18216668020.2202
    X0        X1        -205309.84999999998
    X2        X1        10116929266.130001
    X1        X1        10108999079.3769
QCMATRIX   2
    X0        X0        1
    X2        X2        1
ENDATA
