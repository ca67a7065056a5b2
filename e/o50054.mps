NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         493223200
    X2        1         7214224400
    X3        1         9373412000
    X0        1         1917318650
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -29671765300
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        10043355600
    X1        X2        -3922724000
    X2        X2        150833585140
    X1        X3        5444176000
    X2        X3        6759660000
    X3        X3        7069780000
    X1        X0        156018000
    X2        X0        -5773470000
    X3        X0        -91120000
    X0        X0        525690000
ENDATA
