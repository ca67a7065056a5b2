NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -36880000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -170016800
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        4e+06
ENDATA
