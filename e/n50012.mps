NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -835.6800000000001
    MARKER    'MARKER'                 'INTEND'
    X1        1         -25562072.171400003
    X2        1         -23137250.132000003
    MARKER    'MARKER'                 'INTORG'
    X3        1         -19144625.897999994
    MARKER    'MARKER'                 'INTEND'
    X4        1         -378061.1999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -42656.8837
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
QUADOBJ
    X0        X0        518.534
    X0        X1        2172920.2692000004
    X1        X1        61151979343.175
    X0        X2        1539000.7999999998
    X1        X2        16155200784.08
    X2        X2        16200630273.86
    X0        X3        -123214.04200000013
    X1        X3        42119037504.3286
    X2        X3        12153337893.500002
    X3        X3        42202604425.72284
    X0        X4        -933203.8400000001
    X1        X4        19012296997.128002
    X2        X4        4049729980
    X3        X4        19033820453.960003
    X4        X4        19032696126.4
ENDATA
