NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         12412.000199999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -20975.581250000003
BOUNDS
QUADOBJ
    X0        X0        34080.64234
ENDATA
