NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         2129.2200000000007
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -23853.650000000005
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        147.78
ENDATA
