NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.058332688199999996
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0428413322
BOUNDS
QUADOBJ
    X0        X0        0.12607811165999996
ENDATA
