NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -1444410000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -12878520057.1
BOUNDS
QUADOBJ
    X0        X0        8.1e+07
ENDATA
