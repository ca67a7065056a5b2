* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
 G  2
 E  4
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -260789.28091349712
    RHS       2         1.2893478260869564
    RHS       4         -5.6080434782608695
BOUNDS
ENDATA
