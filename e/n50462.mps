NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.018913444800000005
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0027037278000000002
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        0.09822127920000001
ENDATA
