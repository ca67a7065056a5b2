NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         -20428237000
    X3        1         1811745600
    X5        1         937424800
    X0        1         -4932980600
    X1        1         -6993599400
    X4        1         -118290
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         6329941398
BOUNDS
 FR BND       X2
 FR BND       X3
 FR BND       X5
 FR BND       X0
 FR BND       X1
 FR BND       X4
QUADOBJ
    X2        X2        -32975062360
    X2        X3        2980394640
    X3        X3        -537078160
    X2        X5        1517604400
    X3        X5        -158350400
    X5        X5        -71520800
    X2        X0        -7100712920
    X3        X0        -3487825720
    X0        X0        -65233457540
    X2        X1        -10066843080
    X3        X1        -4944770280
    X0        X1        -92482964460
    X1        X1        -131115213540
ENDATA
