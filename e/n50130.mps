NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -47026.44
    X2        1         -181381.679
    MARKER    'MARKER'                 'INTORG'
    X5        1         -198179.64400000006
    X0        1         1330.192
    MARKER    'MARKER'                 'INTEND'
    X3        1         -144169.5448
    MARKER    'MARKER'                 'INTORG'
    X4        1         -17953.383
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         455.157
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X5
 FR BND       X0
 FR BND       X3
 FR BND       X4
QUADOBJ
    X1        X1        -36140889.8186
    X1        X2        -37092423.142000005
    X2        X2        -69150324.9716
    X1        X5        -27865645.895999998
    X2        X5        -59464637.1206
    X5        X5        -58072614.45480001
    X1        X0        284120.912
    X2        X0        407834.8552
    X5        X0        376071.5056
    X0        X0        -8163.727199999999
    X1        X3        -12400975.432
    X2        X3        -44095540.58560001
    X5        X3        -43658248.821600005
    X0        X3        141037.97600000002
    X3        X3        -44834829.82976
    X1        X4        -29239809.4154
    X2        X4        -29785093.886300005
    X5        X4        -20476600.2676
    X0        X4        298466.7352
    X3        X4        -12268747.766
    X4        X4        -29665168.192300003
ENDATA
