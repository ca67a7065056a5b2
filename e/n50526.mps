NAME          
ROWS
 N  1
 G  2
 G  3
 E  4
COLUMNS
    X0        1         21785.550000000003
    X0        2         0.496
    X0        3         1.245
    MARKER    'MARKER'                 'INTORG'
    X1        1         -562536.1560000001
    X1        4         -1.018
    MARKER    'MARKER'                 'INTEND'
    X2        1         -421502.97000000003
    X2        2         -1.139
    X2        4         -0.606
RHS
    RHS       1         -12059.797999999999
    RHS       2         -0.673
    RHS       3         -4.539
    RHS       4         0.871
BOUNDS
 LO BND       X0        -1
 UP BND       X0        7
 LO BND       X1        -5
 UP BND       X1        2
QUADOBJ
    X0        X0        19962.657799999997
    X0        X1        -407607.2786
    X1        X1        49554949.736700006
    X0        X2        -387821.5806
    X1        X2        7308162.2322
    X2        X2        7545913.216200001
ENDATA
