NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         3931043.0760000004
    X2        1         825257.4508
    MARKER    'MARKER'                 'INTEND'
    X0        1         1215.3675999999998
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -697.687
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        46163157030.084
    X1        X2        42186594927.632
    X2        X2        57239298032.286934
    X1        X0        17226304.608400002
    X2        X0        16681763.952199992
    X0        X0        210775.13394
ENDATA
