NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         1454.2800000000004
    X1        1         -674824.6
    X1        2         -0.083
RHS
    RHS       1         -73.83
    RHS       2         3.86
BOUNDS
 LO BND       X1        -6
 UP BND       X1        4
QUADOBJ
    X0        X0        16330.3642
    X0        X1        -8873541.438000001
    X1        X1        12148506358.26
ENDATA
