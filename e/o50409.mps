NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         19386.0608
    X1        1         -29440487.558
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -59235.1991
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        41133.02480000001
    X0        X1        12888037.02
    X1        X1        24326540869.685
ENDATA
