NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.0047195164
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.006096963600000001
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        0.03747425680000001
ENDATA
