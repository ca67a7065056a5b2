NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -5101.878
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -85794.24253
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        4423.7
ENDATA
