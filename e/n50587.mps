NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         5406605200
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         228812998
BOUNDS
QUADOBJ
    X0        X0        -325935843240
ENDATA
