NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         -222112872800
    X2        1         -143132204800
    MARKER    'MARKER'                 'INTEND'
    X3        1         1620570000
    MARKER    'MARKER'                 'INTORG'
    X0        1         1532268000
    MARKER    'MARKER'                 'INTEND'
    X4        1         -1353830000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -107693628000
BOUNDS
 PL BND       X1
 LO BND       X2        -7
 UP BND       X2        6
 LO BND       X3        -7
 UP BND       X3        5
 FR BND       X0
 FR BND       X4
QUADOBJ
    X1        X1        282906610440
    X1        X2        152448031640
    X2        X2        95819798240
    X1        X3        1622663000
    X2        X3        -315805000
    X3        X3        1627412500
    X1        X0        -528197400
    X2        X0        -808808400
    X3        X0        337050000
    X0        X0        86994000
    X1        X4        14572110400
    X2        X4        1096069000
    X3        X4        -3150374500
    X0        X4        -403650000
    X4        X4        15072034700
ENDATA
