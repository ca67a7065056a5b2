NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  2
 G  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X4        1         1474.002
    X4        2         -0.162
    X4        3         0.683
    X1        1         -44.279999999999994
    X1        2         -0.057
    X1        3         0.494
    MARKER    'MARKER'                 'INTEND'
    X2        1         207.68
    X2        2         0.924
    X3        1         144.32
    X3        2         -1.068
    MARKER    'MARKER'                 'INTORG'
    X0        1         2129.8
    X0        2         1.242
    X0        3         -1.388
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         17359.934449999997
    RHS       2         -0.387
    RHS       3         1.912
BOUNDS
 FR BND       X4
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X0
QUADOBJ
    X4        X4        -23090.668899999997
    X4        X1        711.4739999999999
    X1        X1        -23.159999999999997
    X4        X2        -210.25599999999997
    X1        X2        14.6
    X2        X2        -193.7
    X4        X3        -131.2
    X1        X3        16.4
    X2        X3        -119.71999999999998
    X3        X3        -134.48
    X4        X0        -2137.8644
    X1        X0        -11.959999999999999
    X2        X0        -2359.368
    X0        X0        -63902.73520000001
ENDATA
