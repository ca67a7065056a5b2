NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -13031.099079396
    X0        1         -0.011806610000000002
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0122550265
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        24300006004.80141
    X1        X0        90045.0046966
    X0        X0        2.0001385
ENDATA
