NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -7320.1785
    X1        1         8964520.363
    X2        1         8092294.605999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6794.7428500000005
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        43962.629700000005
    X0        X1        7701706.437000003
    X1        X1        10123173115.73
    X0        X2        -3917793.31
    X1        X2        6074788513.139999
    X2        X2        6075306029.48
ENDATA
