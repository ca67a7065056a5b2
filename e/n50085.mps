NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         16.4
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -2
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        67.24
ENDATA
