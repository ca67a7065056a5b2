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
    RHS       1         -8.86220529126189
    RHS       2         10.118948275862069
    RHS       4         9.895396551724138
BOUNDS
ENDATA
