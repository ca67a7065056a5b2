NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         164.40000000000003
    X1        1         -300.29
    X2        1         50.599999999999994
    X3        1         -236.8
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -63.7
BOUNDS
 LO BND       X0        -8
 UP BND       X0        1
QUADOBJ
    X0        X0        285.76000000000005
    X0        X1        -174.268
    X1        X1        1325.4609
    X0        X2        13.600000000000001
    X1        X2        -269.01
    X2        X2        56.4
    X0        X3        -355.20000000000005
    X1        X3        414.40000000000003
    X2        X3        -59.2
    X3        X3        473.6
ENDATA
