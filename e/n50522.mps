NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         7019127200
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -184129481880
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        10305983201
ENDATA
