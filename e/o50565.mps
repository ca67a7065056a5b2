* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         733.4767082204156
    X2        1         2.4
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -40490.61933314059
BOUNDS
 FR BND       X2
QUADOBJ
    X0        X0        6.760000000000001
ENDATA
