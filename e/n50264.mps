NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         31552.128999999997
    MARKER    'MARKER'                 'INTEND'
    X4        1         6173873.1899999995
    X5        1         6171943.35
    X0        1         -150.12800000000001
    X2        1         6140439.92
    X3        1         6141742.879999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -9313.6402
BOUNDS
 FR BND       X1
 FR BND       X4
 FR BND       X5
 FR BND       X0
 FR BND       X2
 FR BND       X3
QUADOBJ
    X1        X1        2031707845.7809
    X1        X4        2028045545.0934
    X4        X4        4049902878.4584
    X1        X5        2028576522.3500001
    X4        X5        4049816320.5
    X5        X5        4049730089
    X4        X0        -49506.270000000004
    X5        X0        -49491.200000000004
    X0        X0        1.2100000000000002
    X4        X2        2024873951.55
    X5        X2        2024257568
    X0        X2        -49490.65
    X2        X2        2024235072.25
    X4        X3        2025301505.6999998
    X5        X3        2024684992
    X0        X3        -49501.100000000006
    X2        X3        2024662491.5
    X3        X3        2025090001
ENDATA
