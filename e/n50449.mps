NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         63
    X2        1         63
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -40.5
BOUNDS
 LO BND       X1        -9
 UP BND       X1        6
 LO BND       X2        -6
 UP BND       X2        1
QUADOBJ
    X1        X1        49
    X1        X2        49
    X2        X2        49
ENDATA
