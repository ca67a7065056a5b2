NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         1362.0140000000001
    X1        1         -4851.758400000001
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -82828.81047999999
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        36489.002
    X0        X1        -12799.376
    X1        X1        132057.9704
ENDATA
