NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         9764.833200000001
    X4        1         -11569.851999999999
    X2        1         -118.4
    X3        1         88.80000000000001
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -5111.3351999999995
BOUNDS
 FR BND       X4
QUADOBJ
    X0        X0        10049.588099999999
    X0        X4        -11384.541
    X4        X4        13248.009999999998
    X0        X2        177.60000000000002
    X2        X2        118.4
    X0        X3        -133.20000000000002
    X2        X3        -88.80000000000001
    X3        X3        66.60000000000001
ENDATA
