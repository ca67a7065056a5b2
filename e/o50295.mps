NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.04506128304000001
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.028545410280000003
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        0.04704137176000001
ENDATA
