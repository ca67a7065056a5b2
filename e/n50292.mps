NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -458.832
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -15538.829600000001
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        36.82
ENDATA
