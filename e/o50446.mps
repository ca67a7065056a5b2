NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -6.88e-05
    X1        1         0.00999056
    X2        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -2.2000800000000003
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        7.976000000000001e-05
    X0        X1        -0.001912872
    X1        X1        0.0637298384
ENDATA
