NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -4950960000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -176990000
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        127445805200
ENDATA
