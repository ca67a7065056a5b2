NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -55.2
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -79.24
BOUNDS
QUADOBJ
    X0        X0        32
ENDATA
