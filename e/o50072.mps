NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  2
COLUMNS
    X2        1         36.35975976000001
    X2        2         -1.47
    X0        1         3.916e-05
    X0        2         -1
    X1        1         -20.197431400000003
    X1        2         -0.703
RHS
    RHS       1         -6.79974316
    RHS       2         1.54
BOUNDS
 FR BND       X2
 FR BND       X0
QUADOBJ
    X2        X2        -46516455.76835092
    X2        X0        -39.915128399999986
    X0        X0        -0.000114244
    X0        X1        -23.835565052
    X1        X1        -8160502.17391732
ENDATA
