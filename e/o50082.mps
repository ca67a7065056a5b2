NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X2        1         -2057700.8540000003
    MARKER    'MARKER'                 'INTEND'
    X0        1         24.239999999999995
    MARKER    'MARKER'                 'INTORG'
    X1        1         350564.16800000006
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -726.665
BOUNDS
 PL BND       X2
 LO BND       X0        -8
 UP BND       X0        6
 PL BND       X1
QUADOBJ
    X2        X2        22236033507.968
    X2        X0        206481.428
    X0        X0        281.09999999999997
    X2        X1        16179151345.152798
    X0        X1        -287344.8860000002
    X1        X1        22220806535.257698
ENDATA
