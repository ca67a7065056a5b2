NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         424884000
    X1        1         -15620038800
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -14378546800
BOUNDS
 LO BND       X1        -8
 UP BND       X1        4
QUADOBJ
    X0        X0        966477600
    X0        X1        -320329999.5
    X1        X1        10434979000
ENDATA
