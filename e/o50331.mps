NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         8
    X1        1         -20
    X2        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -8
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        4
    X0        X1        -10
    X1        X1        25
ENDATA
