NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -123516.25344000001
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -76819.13397000001
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        99299.90144
ENDATA
