NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -811.9839999999999
    X0        2         0.86
    X3        1         26.77
    X1        1         -9691.0858
    X2        1         19507.699500000002
RHS
    RHS       1         -73519.31968
    RHS       2         2.857
BOUNDS
 FR BND       X0
 FR BND       X3
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        153.81
    X0        X3        -10.229999999999997
    X3        X3        26.49
    X0        X1        138.01999999999998
    X3        X1        -8.6
    X1        X1        715.514
    X0        X2        206.4
    X1        X2        -565.54
    X2        X2        19002.7425
ENDATA
