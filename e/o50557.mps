NAME          
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -108873196000
    X0        2         0.661
    X2        1         -1261589400
    X2        2         0.427
    X2        3         0.494
    X2        4         1.201
    X1        1         -2580774000
    X1        3         -0.848
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -181141969000
    RHS       2         -0.853
    RHS       3         -4.124
    RHS       4         -4.505
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        63304240300
    X0        X2        -760440000
    X2        X2        314260002
    X0        X1        3942637000
    X2        X1        323650600
    X1        X1        8260325200
ENDATA
