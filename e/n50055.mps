NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -107700000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -76250000
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        110040000
ENDATA
