NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X2        1         -216.51023830599996
    MARKER    'MARKER'                 'INTEND'
    X0        1         7.570600000000001e-05
    X1        1         -148.15854389399996
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.01335289162
BOUNDS
 FR BND       X2
 FR BND       X0
 FR BND       X1
QUADOBJ
    X2        X2        58777870.46413541
    X2        X0        -8.0799162
    X0        X0        7.238000000000001e-05
    X2        X1        34277412.321177796
    X0        X1        14.9480222
    X1        X1        64470145.47266744
ENDATA
