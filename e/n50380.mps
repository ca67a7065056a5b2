* Variables that are not here, as the model fixes their values: 2
NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         165091326047.16504
BOUNDS
ENDATA
