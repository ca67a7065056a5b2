NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -1690856000
    MARKER    'MARKER'                 'INTEND'
    X1        1         -4419404600
    MARKER    'MARKER'                 'INTORG'
    X2        1         740716000
    X3        1         -13594208000
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -12502844050
BOUNDS
 PL BND       X0
 LO BND       X1        -2
 UP BND       X1        9
 FR BND       X2
 PL BND       X3
QUADOBJ
    X0        X0        12553258400
    X0        X1        22680334400
    X1        X1        42615230402
    X0        X2        -977386000
    X1        X2        -3125710000
    X2        X2        10012881800
    X0        X3        -3851148000
    X1        X3        363364340
    X2        X3        6410788800
    X3        X3        93230343640
ENDATA
