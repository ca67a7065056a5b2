NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  2
 L  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         0.0022682199999999996
    X1        1         0.024588407599999994
    X1        2         -0.505
    X4        1         0.15428751200000004
    X4        2         0.446
    MARKER    'MARKER'                 'INTEND'
    X2        1         -0.0034900359999999997
    X2        3         -0.962
    MARKER    'MARKER'                 'INTORG'
    X3        1         7.999999999999991e-07
    X3        3         0.211
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -6.9645400876
    RHS       2         1.961
    RHS       3         1.631
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X4
 FR BND       X2
 FR BND       X3
QUADOBJ
    X0        X0        -0.0326765682
    X0        X1        -0.0023122199999999994
    X1        X1        -0.0086444162
    X0        X4        0.001284
    X1        X4        0.000641666
    X4        X4        -0.037353864099999995
    X0        X2        1.96e-05
    X1        X2        0.0012253739999999998
    X4        X2        -0.0009623769999999999
    X2        X2        -0.00020606379999999996
    X0        X3        -8e-06
    X1        X3        -6e-06
    X4        X3        0.00039202
    X2        X3        1.4060000000000001e-05
    X3        X3        -6e-06
ENDATA
