NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.004752267999999999
    X1        1         1554.1123438192
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.07539657920000001
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        0.00091057
    X0        X1        -111.50756113600002
    X1        X1        62836071.877073154
ENDATA
