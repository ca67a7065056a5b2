NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         3485.0400000000004
    X1        1         -51948.75000000002
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         25806.811599999997
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -5466.5792
    X0        X1        5031.031999999999
    X1        X1        -72334.2052
ENDATA
