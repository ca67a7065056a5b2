NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         9410.252400000001
    X1        1         -7234972.5628
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6409.6036
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        6907.8258000000005
    X0        X1        -5311008.4626
    X1        X1        4083312420.7922006
ENDATA
