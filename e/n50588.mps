NAME          
ROWS
 N  1
 L  2
 G  3
 G  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -0.17022299999999996
    X0        2         0.24
    X0        3         -0.044
    X0        4         0.303
    X1        1         0.004754180000000002
    X1        2         1.19
    MARKER    'MARKER'                 'INTEND'
    X2        1         -0.00057852
    X2        2         0.121
    X2        3         0.237
RHS
    RHS       1         -8.999999999999999e-05
    RHS       2         -3.03
    RHS       3         -3.748
    RHS       4         2.449
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        3.268e-05
    X0        X1        -0.000785944
    X1        X1        0.06847996360000001
    X0        X2        -0.0009192639999999999
    X1        X2        -0.0042882504000000005
    X2        X2        0.039985025599999995
ENDATA
