NAME          
ROWS
 N  1
 E  2
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         3663.5599999999995
    X0        2         -0.572
    MARKER    'MARKER'                 'INTEND'
    X1        1         -14694.630199999992
    X1        2         -0.326
RHS
    RHS       1         -439.6661
    RHS       2         4.539
BOUNDS
 FR BND       X0
 LO BND       X1        -6
 UP BND       X1        3
QUADOBJ
    X0        X0        123652.28
    X0        X1        1421327.4479999999
    X1        X1        23967978.2882
ENDATA
