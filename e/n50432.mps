NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         -630024.2000000002
    MARKER    'MARKER'                 'INTEND'
    X3        1         -270024
    MARKER    'MARKER'                 'INTORG'
    X4        1         -269958
    MARKER    'MARKER'                 'INTEND'
    X5        1         -627642.6199999999
    X0        1         1906.1
    MARKER    'MARKER'                 'INTORG'
    X2        1         -360008
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -115
BOUNDS
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X5
 FR BND       X0
 FR BND       X2
QUADOBJ
    X1        X1        12151638203.699999
    X1        X3        4049999968
    X3        X3        4050720032
    X1        X4        4049010056
    X3        X4        4049729944
    X4        X4        4048740098
    X1        X5        12136758789.872002
    X3        X5        4047371734.4
    X4        X5        4046382464.8
    X5        X5        12121913699.3202
    X1        X0        17107046.79
    X5        X0        17103787.404
    X0        X0        72390.205
    X1        X2        8101359026.2
    X5        X2        8089108853.98
    X0        X2        17104880.1
    X2        X2        8100360004
ENDATA
