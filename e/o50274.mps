NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -26070.79
    X1        1         -661098.2120000002
    X2        1         -316403.83319999994
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6236.9692000000005
BOUNDS
 LO BND       X1        -3
 UP BND       X1        8
QUADOBJ
    X0        X0        427162.65044000006
    X0        X1        -520639.8603999999
    X1        X1        71362682.5356
    X0        X2        -4216558.59496
    X1        X2        62354409.824
    X2        X2        95994859.79714
ENDATA
