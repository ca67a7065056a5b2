NAME          
ROWS
 N  1
 L  2
 G  3
 L  4
COLUMNS
    X2        1         2849.04
    X2        4         0.309
    X3        1         -6.3
    X3        2         -0.686
    X3        3         -0.052
    X3        4         0.615
    X0        1         -5200.6812
    X0        2         -0.498
    X0        4         -1.059
    X1        1         -1180.6009999999999
    X1        4         1.114
RHS
    RHS       1         -145770.97333
    RHS       2         -0.124
    RHS       3         2.301
    RHS       4         -0.826
BOUNDS
 FR BND       X2
 FR BND       X3
 FR BND       X0
 FR BND       X1
QUADOBJ
    X2        X2        1339.0952000000002
    X2        X3        16.982
    X3        X3        0.24499999999999997
    X2        X0        -167.4
    X0        X0        187.484
    X2        X1        -90
    X0        X1        87.82
    X1        X1        51.85
ENDATA
