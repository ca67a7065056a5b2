NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -64.44
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -4733.4326
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        462.28999999999996
ENDATA
