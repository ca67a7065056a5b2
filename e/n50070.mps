NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -817200000
    MARKER    'MARKER'                 'INTORG'
    X1        1         66240000
    X2        1         -5.4e+07
    MARKER    'MARKER'                 'INTEND'
    X4        1         467928000
    X3        1         0
    MARKER    'MARKER'                 'INTORG'
    X5        1         0
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -25920000
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X4
 FR BND       X3
 FR BND       X5
QUADOBJ
    X0        X0        12882250000
    X0        X1        -1044200000
    X1        X1        84640000
    X0        X2        851250000
    X1        X2        -6.9e+07
    X2        X2        56250000
    X0        X4        -7376365000
    X1        X4        597908000
    X2        X4        -487425000
    X4        X4        4223700100
ENDATA
