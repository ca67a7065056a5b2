NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 G  3
COLUMNS
    X0        1         -0.00042228
    X0        2         0.805
    X0        3         -0.447
RHS
    RHS       1         -6.959670099099999
    RHS       2         0.764
    RHS       3         -1.779
BOUNDS
 LO BND       X0        -1
 UP BND       X0        1
QUADOBJ
    X0        X0        -2.6000000000000002e-05
ENDATA
