NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -7e+07
    X1        1         -373526000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -4.9e+07
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        5e+07
    X0        X1        266800000
    X1        X1        1423644800
ENDATA
