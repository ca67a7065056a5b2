NAME          
ROWS
 N  1
 L  2
 G  3
 E  4
 L  5
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         1552441600
    X0        2         1.418
    X0        3         -1.134
    X0        4         -1.071
    MARKER    'MARKER'                 'INTEND'
    X1        1         -15354695480
    X1        4         -0.159
    MARKER    'MARKER'                 'INTORG'
    X2        1         -18107173200
    X2        4         -1.269
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -11459674280
    RHS       2         -2.861
    RHS       3         -3.165
    RHS       4         -1.729
    RHS       5         30
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        2937404100
    X0        X1        -3627284000
    X1        X1        21752596000
    X0        X2        -2697431999.5
    X1        X2        21579014000
    X2        X2        40940818200
QCMATRIX   5
    X0        X0        1
    X2        X2        1
ENDATA
