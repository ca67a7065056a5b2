NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         1.6251999999999498
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6919.36373
BOUNDS
 PL BND       X0
QUADOBJ
    X0        X0        90100.4394
ENDATA
