* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
 G  2
 G  4
COLUMNS
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -42089.46015263665
    RHS       2         -0.8707417040358745
    RHS       4         -2.135001793721973
BOUNDS
ENDATA
