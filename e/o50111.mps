NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -2310.5520000000006
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -19895.979680000004
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        330.4
ENDATA
