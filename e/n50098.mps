NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.10722211039999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.06556626179999998
BOUNDS
 LO BND       X0        -9
 UP BND       X0        7
QUADOBJ
    X0        X0        0.09736108179999999
ENDATA
