NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -306.90600000000006
    X1        1         -295311.3180000001
    X2        1         -1214.8799999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -5318.964900000001
BOUNDS
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        9.82
    X0        X1        10491.460000000001
    X1        X1        12223460.379999999
    X0        X2        2024.8
    X1        X2        4096170.4
    X2        X2        4099815.04
ENDATA
