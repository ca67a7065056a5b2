* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
 G  3
 G  4
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -29852.23477888613
    RHS       3         4.0530470746469405
    RHS       4         -1.3763893745796902
BOUNDS
ENDATA
