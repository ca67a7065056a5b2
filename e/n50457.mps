NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         29918.106480000002
    X1        1         11984.906860000003
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -46902.13527
BOUNDS
 UP BND       X0        6
 LO BND       X1        -6
 UP BND       X1        5
QUADOBJ
    X0        X0        110917.17956
    X0        X1        -48086.454379999996
    X1        X1        159254.73880000005
ENDATA
