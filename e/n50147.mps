NAME          
ROWS
 N  1
 G  2
 G  3
 E  4
COLUMNS
    X0        1         0.0001032
    X0        3         -1.306
    MARKER    'MARKER'                 'INTORG'
    X1        1         -6.88e-05
    X1        2         -0.117
    X1        4         -0.286
    MARKER    'MARKER'                 'INTEND'
    X2        1         -0.0002064
    X2        2         -0.973
    X2        3         -1.005
    X3        1         -0.0002064
    X3        3         0.272
    X3        4         0.874
    X4        1         0.0002236
    X4        2         0.215
    X4        4         -0.484
    MARKER    'MARKER'                 'INTORG'
    X5        1         0.0001376
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -0.00014792
    RHS       2         4.674
    RHS       3         0.707
    RHS       4         -2.767
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
 FR BND       X5
QUADOBJ
    X0        X0        3.6e-05
    X0        X1        -2.4e-05
    X1        X1        1.6e-05
    X0        X2        -7.2e-05
    X1        X2        4.8e-05
    X2        X2        0.000144
    X0        X3        -7.2e-05
    X1        X3        4.8e-05
    X2        X3        0.000144
    X3        X3        0.000144
    X0        X4        7.8e-05
    X1        X4        -5.2e-05
    X2        X4        -0.000156
    X3        X4        -0.000156
    X4        X4        0.000169
    X0        X5        4.8e-05
    X1        X5        -3.2e-05
    X2        X5        -9.6e-05
    X3        X5        -9.6e-05
    X4        X5        0.000104
    X5        X5        6.4e-05
ENDATA
