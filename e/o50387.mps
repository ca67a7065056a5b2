* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
 L  3
 L  4
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -39538.14508239639
    RHS       3         2.617964316797215
    RHS       4         -2.4236379460400346
BOUNDS
ENDATA
