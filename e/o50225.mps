NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         0.015809271200000002
    MARKER    'MARKER'                 'INTORG'
    X0        1         -0.24232
    MARKER    'MARKER'                 'INTEND'
    X1        1         -0.00044344560000000004
    MARKER    'MARKER'                 'INTORG'
    X3        1         0
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0163370497
BOUNDS
 FR BND       X2
 FR BND       X0
 FR BND       X1
 FR BND       X3
QUADOBJ
    X2        X2        0.05817305920000001
    X2        X0        -0.016
    X0        X0        2
    X2        X1        -2.928e-05
    X0        X1        0.00366
    X1        X1        6.6978000000000005e-06
ENDATA
