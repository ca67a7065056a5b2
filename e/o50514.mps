NAME          
ROWS
 N  1
 E  2
 G  3
COLUMNS
    X0        1         -60.8
    X0        2         -0.852
    X1        1         -14776.375999999998
    X1        2         1.187
    X1        3         -0.852
    X2        1         -15390
    X3        1         -15371.759999999998
    X3        2         0.659
    X3        3         1.366
RHS
    RHS       1         -7.22
    RHS       2         -4.918
    RHS       3         4.457
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
QUADOBJ
    X0        X0        256
    X0        X1        62216.32
    X1        X1        15120587.7904
    X0        X2        64800
    X1        X2        15748506
    X2        X2        16402500
    X0        X3        64723.2
    X1        X3        15729841.103999998
    X2        X3        16383060
    X3        X3        16363643.04
ENDATA
