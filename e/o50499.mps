NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         -34459
    X0        1         -5
    X1        1         -6.8
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -72.25
BOUNDS
 FR BND       X2
 FR BND       X0
 FR BND       X1
QUADOBJ
    X2        X2        8217458
ENDATA
