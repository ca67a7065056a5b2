NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         1322.7199999999996
    X0        2         0.415
    X1        1         5968.889999999999
    X1        2         -1.063
    X2        1         -1067.09
    X2        2         -0.826
RHS
    RHS       1         -357.72
    RHS       2         -1.804
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        31706.499600000003
    X0        X1        -6.405999999999949
    X1        X1        106649.79490000001
    X0        X2        -1223.02
    X1        X2        -4
    X2        X2        6172.888899999999
ENDATA
