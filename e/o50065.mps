NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         116658.1408
    MARKER    'MARKER'                 'INTEND'
    X1        1         205749.484
    MARKER    'MARKER'                 'INTORG'
    X2        1         1415480.554
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         63380.85669999998
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        -332522.0759200001
    X0        X1        3747496.766
    X1        X1        -92025545.3222
    X0        X2        2278584.5692800004
    X1        X2        -76234346.37800002
    X2        X2        -98930673.47694
ENDATA
