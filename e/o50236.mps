NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         9326.796479999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -41100.227679999996
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        60649.572239999994
ENDATA
