NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -919.4304000000013
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -160867.63067
BOUNDS
 PL BND       X0
QUADOBJ
    X0        X0        1453.0639999999999
ENDATA
