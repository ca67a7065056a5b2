NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         2574839.1960000005
    MARKER    'MARKER'                 'INTORG'
    X0        1         -313.61
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -1561.68205
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        31240413806.3105
    X1        X0        446472.5624
    X0        X0        118.14160000000001
ENDATA
