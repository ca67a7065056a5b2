NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -138.768
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -276.5952
BOUNDS
 FR BND       X1
QUADOBJ
    X1        X1        34.81
ENDATA
