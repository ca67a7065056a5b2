NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 L  3
COLUMNS
    X0        1         1304.364
    X0        2         0.421
    X0        3         1.032
    X1        1         108.32000000000001
    X1        2         -0.573
    X1        3         -1.035
    X3        1         -31.5
    X3        2         -0.924
    X3        3         -0.783
    MARKER    'MARKER'                 'INTORG'
    X4        1         -254.551
    X4        2         0.501
    MARKER    'MARKER'                 'INTEND'
    X2        1         -1
RHS
    RHS       1         19.645
    RHS       2         4.648
    RHS       3         3.272
BOUNDS
 LO BND       X4        -3
 UP BND       X4        1
 FR BND       X2
QUADOBJ
    X0        X0        -31926.542400000002
    X0        X1        -1679.592
    X1        X1        -88.36000000000001
    X0        X3        893.4000000000001
    X1        X3        47
    X3        X3        -25
    X0        X4        6230.5716
    X1        X4        327.77799999999996
    X3        X4        -174.35
    X4        X4        -1215.9168999999997
ENDATA
