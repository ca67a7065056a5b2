NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         585.8720000000001
    X1        1         7
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -29.310000000000002
BOUNDS
QUADOBJ
    X0        X0        44137.5536
ENDATA
