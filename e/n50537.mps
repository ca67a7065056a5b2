NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -1329.1520000000003
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6137.131600000001
BOUNDS
 LO BND       X0        -2
 UP BND       X0        4
QUADOBJ
    X0        X0        1550.77
ENDATA
