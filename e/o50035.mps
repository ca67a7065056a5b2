NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         17266.6318
    X2        1         -278.42
    X3        1         -943.626
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -12618.536100000001
BOUNDS
 FR BND       X1
 LO BND       X2        -4
 UP BND       X2        3
QUADOBJ
    X1        X1        11995.824200000001
    X1        X2        1403.88
    X2        X2        31257.000200000002
    X1        X3        105.93599999999992
    X2        X3        -7.6
    X3        X3        3945.005
ENDATA
