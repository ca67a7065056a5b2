NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -66466.73483999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -125957.99813
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        238713.12256000002
ENDATA
