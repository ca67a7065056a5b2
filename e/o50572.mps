* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
 L  2
 L  4
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.5885040914819999
    RHS       2         5.248552486187846
    RHS       4         -3.813613259668508
BOUNDS
ENDATA
