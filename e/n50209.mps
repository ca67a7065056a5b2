NAME          
ROWS
 N  1
 E  2
 E  3
 L  4
COLUMNS
    X0        1         1909886000
    X1        1         36852000
    X1        2         -1.189
    X1        3         0.563
    X2        1         3635168000
    X2        2         0.995
    X2        3         0.206
RHS
    RHS       1         -443290004.9
    RHS       2         -2.223
    RHS       3         0.623
    RHS       4         9
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        4521243800
    X0        X1        -155545200
    X1        X1        164370800
    X0        X2        6540489200
    X1        X2        1276388400
    X2        X2        24312638000
QCMATRIX   4
    X0        X0        1
    X2        X2        1
ENDATA
