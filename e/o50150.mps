NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -10093.8874
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -8171.4302
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        33410.918099999995
ENDATA
