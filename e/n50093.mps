NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         56648000
    X0        1         -96800600
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -313120001
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        144562160
    X1        X0        -16592000
    X0        X0        344260000
ENDATA
