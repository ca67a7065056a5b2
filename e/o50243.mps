NAME          
ROWS
 N  1
 G  2
 E  3
 G  4
COLUMNS
    X0        1         66.98
    X0        2         0.149
    X0        3         0.83
    MARKER    'MARKER'                 'INTORG'
    X1        1         -12924.626399999997
    X1        3         0.933
    X1        4         1.26
    MARKER    'MARKER'                 'INTEND'
    X3        1         3110.58
    X3        2         -0.892
    X3        3         -0.417
    X3        4         1.402
    X4        1         527.6999999999998
    X4        3         0.352
    MARKER    'MARKER'                 'INTORG'
    X2        1         -1795.2372000000003
    X2        2         1.384
    X2        3         0.275
    X2        4         1.089
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -36450.3464
    RHS       2         0.403
    RHS       3         4.365
    RHS       4         1.903
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X2
QUADOBJ
    X0        X0        2121.98
    X0        X1        -2592.79
    X1        X1        46449.1411
    X0        X3        -352.34000000000003
    X1        X3        493.50899999999996
    X3        X3        619.7016
    X0        X4        -599.8
    X1        X4        -790.24
    X3        X4        556.3292
    X4        X4        46141.76539999999
    X0        X2        -135.2
    X1        X2        6967.976000000001
    X3        X2        733.3420000000001
    X4        X2        9919.759999999998
    X2        X2        106299.15066000001
ENDATA
