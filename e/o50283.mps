* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -9932415343.418587
BOUNDS
ENDATA
