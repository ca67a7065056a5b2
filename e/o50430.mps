NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         238.27999999999997
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         289.27
BOUNDS
QUADOBJ
    X0        X0        -156.58399999999997
ENDATA
