NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         7065.7919999999995
    X1        1         2032.0900000000001
    MARKER    'MARKER'                 'INTORG'
    X2        1         3763.9616000000005
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -43906.049170000006
BOUNDS
 FR BND       X1
 LO BND       X2        -3
 UP BND       X2        7
QUADOBJ
    X0        X0        68200.45760000001
    X0        X1        4248.2480000000005
    X1        X1        422.82
    X0        X2        4205.42
    X1        X2        322.8599999999999
    X2        X2        9448.057599999998
ENDATA
