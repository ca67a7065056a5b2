NAME          
ROWS
 N  1
 L  2
COLUMNS
    X1        1         -87.18200000000024
    X1        2         -0.357
    X0        1         13345.418000000001
    X0        2         -0.26
RHS
    RHS       1         -600.05
    RHS       2         1.951
BOUNDS
 FR BND       X0
QUADOBJ
    X1        X1        155220.6365
    X1        X0        58675.28292
    X0        X0        285797.76786
ENDATA
