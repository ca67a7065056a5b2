NAME          
ROWS
 N  1
 L  2
COLUMNS
    X2        1         754.4408
    X3        1         3068.4000000000005
    X1        1         -93.9
    X0        1         -630.672
RHS
    RHS       1         -30213.018599999996
    RHS       2         27
BOUNDS
 FR BND       X3
QUADOBJ
    X2        X2        472.32220000000007
    X2        X3        4.58
    X3        X3        75297.52080000001
    X2        X1        -467.68000000000006
    X1        X1        473.6
    X3        X0        -600.64
    X0        X0        45096.051199999994
QCMATRIX   2
    X3        X3        1
    X0        X0        1
ENDATA
