NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.00021466400000000004
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.00013730000000000003
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        0.00577172776
ENDATA
