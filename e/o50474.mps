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
    RHS       1         -57256.07082033819
    RHS       2         1.185440124416796
    RHS       4         15.2646831894623
BOUNDS
ENDATA
