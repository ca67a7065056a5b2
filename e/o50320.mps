* Variables that are not here, as the model fixes their values: 1
NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
 L  2
 L  3
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         898855.7948700088
    RHS       2         -0.4459368541905855
    RHS       3         7.468203214695753
BOUNDS
ENDATA
