NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         429422400
    MARKER    'MARKER'                 'INTEND'
    X2        1         1905363800
    MARKER    'MARKER'                 'INTORG'
    X3        1         47570305200
    X5        1         148577010560
    X1        1         2629538000
    X4        1         41755694400
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -110900478921
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X3
 FR BND       X5
 FR BND       X1
 FR BND       X4
QUADOBJ
    X0        X0        241604000
    X0        X2        797060000
    X2        X2        21112224200
    X0        X3        -1286080000
    X2        X3        8299016000
    X3        X3        36184609600
    X0        X5        510533600
    X2        X5        5240432000
    X3        X5        46266266000
    X5        X5        123676098340
    X2        X1        21098040000
    X3        X1        16332336000
    X1        X1        58817271200
    X0        X4        -758400000
    X2        X4        5400393400
    X3        X4        16442480000
    X5        X4        21450394400
    X1        X4        41873832000
    X4        X4        89717805000
ENDATA
