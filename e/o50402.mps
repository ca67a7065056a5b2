NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         -1239061.1104
    X0        1         928.5318400000001
    X1        1         146267.30460000003
    X3        1         73026.97999999998
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -123.99788000000001
BOUNDS
 FR BND       X2
 FR BND       X0
 FR BND       X1
 FR BND       X3
QUADOBJ
    X2        X2        29161060576.105995
    X2        X0        -38147083.20860001
    X0        X0        128245.37846000002
    X2        X1        21050927780.776
    X0        X1        -41694888.788600005
    X1        X1        23065551549.746098
    X2        X3        10143727154.150002
    X0        X3        672276.8876000002
    X1        X3        8089690488.916
    X3        X3        16237745715.9932
ENDATA
