NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         1794.304
    X1        1         1730.8960000000006
    X2        1         -2066.942
    X2        2         0.85
RHS
    RHS       1         -99652.13328
    RHS       2         -2.229
BOUNDS
 LO BND       X1        -8
 UP BND       X1        2
 LO BND       X2        -6
 UP BND       X2        9
QUADOBJ
    X0        X0        13306.556199999999
    X0        X1        -17262.9468
    X1        X1        22721.340199999995
    X0        X2        -1031.6
    X1        X2        1186.8599999999997
    X2        X2        892.6884
ENDATA
