NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         232.88
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -9298.827599999999
BOUNDS
 LO BND       X0        -6
 UP BND       X0        2
QUADOBJ
    X0        X0        20
ENDATA
