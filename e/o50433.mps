NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         1316030.6300000004
    MARKER    'MARKER'                 'INTORG'
    X0        1         3
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         99.94
BOUNDS
 LO BND       X1        -5
 UP BND       X1        8
 FR BND       X0
QUADOBJ
    X1        X1        -18907716298.250343
ENDATA
