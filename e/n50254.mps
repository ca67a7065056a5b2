NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -1314236000
    X1        1         117040000
    X2        1         1.8e+08
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -131290000
BOUNDS
 LO BND       X2        -5
 UP BND       X2        3
QUADOBJ
    X0        X0        14565831200
    X0        X1        -1297168000
    X1        X1        115520000
    X2        X2        2.25e+08
ENDATA
