NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X3        1         -37549.68
    MARKER    'MARKER'                 'INTORG'
    X4        1         -57764.204000000005
    X0        1         -180.04000000000002
    X2        1         -55828.920000000006
    X1        1         0
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -208.5
BOUNDS
 FR BND       X3
 FR BND       X4
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X3        X3        8151106.88
    X3        X4        8229194.064
    X4        X4        16517381.319200002
    X4        X0        39709.600000000006
    X0        X0        228.08000000000004
    X0        X2        23926.68
    X2        X2        15902389.3284
ENDATA
