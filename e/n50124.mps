NAME          
ROWS
 N  1
 G  2
 L  3
 G  4
COLUMNS
    X0        1         -3628170000
    X0        2         -0.377
    X0        4         -0.613
    MARKER    'MARKER'                 'INTORG'
    X1        1         7004890000
    X1        2         0.517
    X1        3         0.624
    MARKER    'MARKER'                 'INTEND'
    X2        1         64581849000
    X2        2         -1.353
    X2        4         0.325
    MARKER    'MARKER'                 'INTORG'
    X4        1         -3822692000
    X4        2         0.714
    MARKER    'MARKER'                 'INTEND'
    X5        1         -78555861000
    X5        2         -0.363
    X5        3         0.384
    X5        4         0.524
    MARKER    'MARKER'                 'INTORG'
    X3        1         -129600000
    X3        2         0.97
    X3        3         -1.014
    X3        4         -1.394
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -39935622501
    RHS       2         -1.126
    RHS       3         1.968
    RHS       4         4.886
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X4
 FR BND       X5
 FR BND       X3
QUADOBJ
    X0        X0        165620000
    X0        X1        -121940000
    X1        X1        58366780000
    X0        X2        -2953314000
    X1        X2        2398418000
    X2        X2        52919105800
    X0        X4        127400000
    X1        X4        3534380000
    X2        X4        260700000
    X4        X4        25184898000
    X0        X5        3585946000
    X1        X5        -2640202000
    X2        X5        -63944116200
    X4        X5        2758420000
    X5        X5        77641641800
    X1        X3        2.52e+08
    X2        X3        2.88e+08
    X4        X3        2849040000
    X3        X3        3.24e+08
ENDATA
