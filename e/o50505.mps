* Variables that are not here, as the model fixes their values: 1
NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
 G  3
 G  4
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         19.438512695601762
    RHS       3         3.5530254957507084
    RHS       4         4.082286118980171
BOUNDS
ENDATA
