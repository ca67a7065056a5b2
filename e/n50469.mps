NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -6482.214
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -35498.802
BOUNDS
 LO BND       X0        -5
 UP BND       X0        2
QUADOBJ
    X0        X0        62887.636399999996
ENDATA
