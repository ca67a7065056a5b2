NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         23.43206672
    X0        1         -0.0009212888
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.00205080917
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        12241282.41616038
    X1        X0        -10.206015899999999
    X0        X0        0.004685658400000001
ENDATA
