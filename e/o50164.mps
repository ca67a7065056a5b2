NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -0.0017552599999999998
    MARKER    'MARKER'                 'INTEND'
    X1        1         -0.0026664
    X2        1         0.0027304200000000008
    MARKER    'MARKER'                 'INTORG'
    X3        1         0.0035456640000000005
    MARKER    'MARKER'                 'INTEND'
    X5        1         -0.0001212
    MARKER    'MARKER'                 'INTORG'
    X4        1         -0.0027419440000000005
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.00033244000000000004
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X5
 FR BND       X4
QUADOBJ
    X0        X0        0.0286969882
    X0        X1        0.04654219000000001
    X1        X1        0.07591118000000001
    X0        X2        -0.0001645
    X1        X2        0.005062781999999999
    X2        X2        0.0671639618
    X0        X3        -5.220000000000001e-05
    X1        X3        -0.00012609999999999998
    X2        X3        0.0016679400000000001
    X3        X3        0.0384651896
    X0        X5        0.00071946
    X1        X5        0.001179
    X2        X5        2.4e-05
    X5        X5        9e-05
    X0        X4        -0.0005465
    X1        X4        -0.0009986499999999998
    X2        X4        -0.0014352
    X3        X4        -0.0405760116
    X5        X4        2.4e-05
    X4        X4        0.0634709186
ENDATA
