NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -91.714
    X1        1         1072.1680000000001
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -220.503
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        483.796
    X0        X1        -112
    X1        X1        15986.4768
ENDATA
