NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  2
 G  3
COLUMNS
    X1        1         -0.011572000999999997
    X1        2         0.81
    X1        3         1.236
    MARKER    'MARKER'                 'INTORG'
    X0        1         -0.0032483079999999997
    X0        2         1.364
    MARKER    'MARKER'                 'INTEND'
    X2        1         5.521999999999992e-06
    X2        3         -0.334
    MARKER    'MARKER'                 'INTORG'
    X3        1         -0.05981502
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -6.9969978391
    RHS       2         1.134
    RHS       3         2.247
BOUNDS
 FR BND       X1
 LO BND       X0        -2
 UP BND       X0        7
 LO BND       X3        -7
 UP BND       X3        3
QUADOBJ
    X1        X1        -0.0699655388
    X1        X0        7.445599999999993e-05
    X0        X0        -0.0095692361
    X1        X2        0.036018784400000003
    X0        X2        -0.00010785
    X2        X2        -0.055197605500000003
    X1        X3        -0.0005003220000000001
    X0        X3        0.00077958
    X2        X3        -0.000158079
    X3        X3        -0.00057285
ENDATA
