NAME          
ROWS
 N  1
 L  2
COLUMNS
    X1        1         -370.96
    X2        1         7562.5288
    X2        2         1.13
    X0        1         -34.44
    X0        2         -0.259
RHS
    RHS       1         -118.032
    RHS       2         4.685
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        609.4
    X1        X2        -12872.632000000001
    X2        X2        285833.19596
    X1        X0        82.60000000000001
    X2        X0        -2299.308
    X0        X0        39.4
ENDATA
