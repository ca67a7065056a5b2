* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
 L  2
 G  4
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6557623.9394331435
    RHS       2         11.127567251461988
    RHS       4         -11.924409356725146
BOUNDS
ENDATA
