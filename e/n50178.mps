NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -2653.2879999999996
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -18689.01855
BOUNDS
 LO BND       X0        -7
 UP BND       X0        3
QUADOBJ
    X0        X0        48641.30099999999
ENDATA
