NAME          
ROWS
 N  1
 E  2
COLUMNS
    X0        1         0.011204130000000003
    X0        2         -0.392
    X1        1         -0.007012047
    X1        2         0.896
RHS
    RHS       1         -0.09437868642000001
    RHS       2         4.867
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        0.026401545200000005
    X0        X1        -0.0007257486
    X1        X1        0.00034261290000000004
ENDATA
