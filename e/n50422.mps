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
    RHS       1         -456512.8945964237
    RHS       2         1.8474255319148936
    RHS       4         4.49395744680851
BOUNDS
ENDATA
