NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.015604239199999998
    X1        1         -0.0023273692
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.005798243599999999
BOUNDS
QUADOBJ
    X0        X0        0.07403392680000001
    X0        X1        2.4555e-05
    X1        X1        0.0024297920999999997
ENDATA
