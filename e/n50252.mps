NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         -80760.56202
    MARKER    'MARKER'                 'INTEND'
    X2        1         -999.8132000000004
    MARKER    'MARKER'                 'INTORG'
    X3        1         -64280.69756000002
    X0        1         31702.8336
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -193753.68299
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        255054.25012
    X1        X2        -13503.2654
    X2        X2        61797.80320000001
    X1        X3        79732.83128000001
    X2        X3        61880.067200000005
    X3        X3        216460.70084000003
    X1        X0        -208283.87134
    X2        X0        10997.336599999999
    X3        X0        44247.755000000005
    X0        X0        329496.44646
ENDATA
