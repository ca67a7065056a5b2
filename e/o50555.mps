NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         346075000
    X1        1         1682846600
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -8073585101
BOUNDS
QUADOBJ
    X0        X0        6341952800
    X0        X1        -589319999.5
    X1        X1        584564000
ENDATA
