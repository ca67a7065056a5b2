NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         0.0772678328
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6.9676873907
BOUNDS
 PL BND       X0
QUADOBJ
    X0        X0        -0.16312353560000004
ENDATA
