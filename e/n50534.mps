* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
 G  3
 E  4
 L  5
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -79766.31134438259
    RHS       3         2.7776402393418103
    RHS       4         -0.07175392670157055
    RHS       5         5.587083911166506
BOUNDS
ENDATA
