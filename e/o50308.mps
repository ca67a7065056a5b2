NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -403550000
    X1        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -3323522500
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        24500000
ENDATA
