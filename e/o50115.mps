NAME          
ROWS
 N  1
 G  2
 L  3
 G  4
 L  5
COLUMNS
    X0        1         133.394
    X0        2         1.373
    X0        3         -0.74
    MARKER    'MARKER'                 'INTORG'
    X1        1         -262859.974
    X1        2         0.009
    X1        3         -1.387
    X1        4         0.196
    MARKER    'MARKER'                 'INTEND'
    X3        1         2004.8000000000002
    X3        2         -0.525
    X3        3         -0.36
    X4        1         2207.192000000001
    X4        2         1.123
    X4        4         1.483
    X2        1         -277318.27019999997
    X2        4         1.036
RHS
    RHS       1         -4015.9988999999996
    RHS       2         3.692
    RHS       3         3.053
    RHS       4         3.868
    RHS       5         1
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X2
QUADOBJ
    X0        X0        103.62
    X0        X1        -31447.94
    X1        X1        16067822.832199998
    X0        X3        -36312
    X1        X3        8016747.16
    X3        X3        24385548
    X0        X4        -35790.48
    X1        X4        7852757.4064
    X3        X4        24332587.92
    X4        X4        24283831.156799998
    X0        X2        -3941.046
    X1        X2        8854216.68
    X2        X2        9587557.761799999
QCMATRIX   5
    X0        X0        1
    X4        X4        1
ENDATA
