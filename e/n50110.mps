NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         138.02
    X1        1         -2306.4652
    X2        1         -364.752
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -226.728
BOUNDS
 LO BND       X1        -8
 UP BND       X1        4
QUADOBJ
    X0        X0        6225.210000000001
    X0        X1        13087.932
    X1        X1        42574.52394
    X0        X2        710.1
    X1        X2        3696.0923999999995
    X2        X2        403.344
ENDATA
