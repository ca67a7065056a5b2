NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -37.2
    X1        1         -74.4
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -89.49000000000001
BOUNDS
 LO BND       X1        -1
 UP BND       X1        4
QUADOBJ
    X0        X0        8
    X0        X1        16
    X1        X1        32
ENDATA
