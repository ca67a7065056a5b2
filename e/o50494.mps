NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         1896540000
    X0        2         1.396
    X1        1         -5842120000
    X1        2         1.123
    X2        1         7454130200
RHS
    RHS       1         -14625929400
    RHS       2         -4.101
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        340500000
    X0        X1        5284720000
    X1        X1        149341000400
    X0        X2        622660000
    X1        X2        -2453130000
    X2        X2        30961523300
ENDATA
