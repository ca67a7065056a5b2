NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         6055013480
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -93740786921
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        22271273860
ENDATA
