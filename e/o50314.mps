NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  2
 G  3
COLUMNS
    X1        1         10136281210
    X1        3         -0.617
    X2        1         -177952000
    X2        2         1.413
    X2        3         0.238
    X4        1         -54384790200
    X0        1         -1674916900
    X0        2         0.371
    MARKER    'MARKER'                 'INTORG'
    X3        1         7893096820
    X3        2         -0.451
    X3        3         1.234
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         23471928393.5
    RHS       2         4.552
    RHS       3         0.133
BOUNDS
 FR BND       X1
 FR BND       X4
 LO BND       X0        -3
 UP BND       X0        7
 LO BND       X3        -1
 UP BND       X3        3
QUADOBJ
    X1        X1        -439508142240
    X1        X2        -94106416800
    X2        X2        -40213836000
    X1        X4        -89973908000
    X2        X4        -27830896000
    X4        X4        -107458669200
    X1        X0        -5448590000
    X2        X0        1194900000
    X4        X0        -2297684000
    X0        X0        -564454000
    X1        X3        -48759470000
    X2        X3        -47612720000
    X4        X3        -23066980000
    X0        X3        5411144000
    X3        X3        -101102666500
ENDATA
