* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         9298201.871390605
    MARKER    'MARKER'                 'INTORG'
    X2        1         -603109.88
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -21247.163842268368
BOUNDS
 LO BND       X2        -5
 UP BND       X2        6
QUADOBJ
    X1        X1        2039149230.1636002
    X2        X2        4051476134.4799995
ENDATA
