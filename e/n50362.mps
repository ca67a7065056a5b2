NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         109.95
    X4        1         1141.44
    X5        1         11397.34
    X0        1         2988.3199999999997
    X3        1         -2.3999999999999915
    X2        1         -80
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -4235.7969
BOUNDS
 FR BND       X4
 FR BND       X5
 UP BND       X0        9
QUADOBJ
    X1        X1        35.62
    X1        X4        20
    X4        X4        156.82
    X1        X5        -25
    X4        X5        1626.1100000000001
    X5        X5        22289.405000000002
    X1        X0        -1241.6799999999998
    X4        X0        9.48
    X5        X0        126.53999999999999
    X0        X0        66686.23999999999
    X1        X3        48.279999999999994
    X4        X3        15.8
    X5        X3        210.9
    X0        X3        -2591.7199999999993
    X3        X3        102.82
    X1        X2        34
    X0        X2        -1826
    X3        X2        71
    X2        X2        50
ENDATA
