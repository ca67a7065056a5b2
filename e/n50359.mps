NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         3689.648
    X1        1         -5399.097999999998
    X2        1         -736.2539999999999
    X4        1         10064.393600000001
    X3        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -1498.7064
BOUNDS
 FR BND       X2
 LO BND       X3        -5
 UP BND       X3        1
QUADOBJ
    X0        X0        53187.3076
    X0        X1        -23538.506599999997
    X1        X1        36727.92019999999
    X0        X2        -26503.8418
    X1        X2        1540.3600000000001
    X2        X2        17210.6338
    X0        X4        -1933.9560000000001
    X1        X4        -1244.2919999999997
    X2        X4        176.31199999999998
    X4        X4        44721.783200000005
ENDATA
