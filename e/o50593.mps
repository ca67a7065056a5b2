NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -33175.0492
    X1        1         62885.93000000001
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -60454.78130000001
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        72201.8651
    X0        X1        -312.99999999999994
    X1        X1        59950.34
ENDATA
