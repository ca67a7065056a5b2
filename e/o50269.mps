NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X3        1         -7200000
    X4        1         7.2e+07
    X0        1         102530
    X2        1         -143460
    X1        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -1.62e+08
BOUNDS
 FR BND       X3
 FR BND       X4
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X3        X3        160000
    X3        X4        -1600000
    X4        X4        1.6e+07
ENDATA
