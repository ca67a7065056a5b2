NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.0043549800000000005
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.087226082
BOUNDS
QUADOBJ
    X0        X0        0.000109
ENDATA
