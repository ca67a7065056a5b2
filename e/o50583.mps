NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.0174191888
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0080406109
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        0.060685523500000005
ENDATA
