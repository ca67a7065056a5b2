NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         2089.1800000000003
    MARKER    'MARKER'                 'INTORG'
    X5        1         9605869.100000001
    MARKER    'MARKER'                 'INTEND'
    X1        1         10182801.681
    MARKER    'MARKER'                 'INTORG'
    X2        1         10167352.379999999
    X3        1         10165725.9
    MARKER    'MARKER'                 'INTEND'
    X4        1         10163981.47
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -12776.9225
BOUNDS
 FR BND       X0
 FR BND       X5
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
QUADOBJ
    X0        X0        232.56
    X0        X5        53806.79999999993
    X5        X5        12150180162
    X0        X1        811378.6199999999
    X5        X1        4056262027.74
    X1        X1        4063797932.0561996
    X0        X2        810147.6
    X5        X2        4050107885.2
    X1        X2        4057632356.0759993
    X2        X2        4051476134.4799995
    X0        X3        810018
    X5        X3        4049459986
    X1        X3        4056983253.18
    X2        X3        4050828016.3999996
    X3        X3        4050180002
    X0        X4        809879.4
    X5        X4        4048767093.8
    X1        X4        4056289073.694
    X2        X4        4050134890.12
    X3        X4        4049486986.6000004
    X4        X4        4048794089.7800007
ENDATA
