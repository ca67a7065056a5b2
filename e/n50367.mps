NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -636.0559999999999
    X1        1         -774037.84
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -73.96
BOUNDS
 LO BND       X0        -1
 UP BND       X0        6
QUADOBJ
    X0        X0        2735.0407999999998
    X0        X1        3328362.7119999994
    X1        X1        4050396009.6799994
ENDATA
