NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         7680.499999999999
    X0        1         33.41999999999962
    X1        1         -131582.34804
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -60134.591420000004
BOUNDS
 LO BND       X0        -7
 UP BND       X0        4
 FR BND       X1
QUADOBJ
    X2        X2        232075.82
    X2        X0        -38.63799999999999
    X0        X0        245.64620000000002
    X2        X1        482.29
    X0        X1        4262.999000000001
    X1        X1        290334.72034
ENDATA
