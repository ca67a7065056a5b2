NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 G  3
 G  4
COLUMNS
    X1        1         -20170
    X1        2         -1.091
    X1        3         0.793
    X1        4         0.368
    X2        1         -20290
    X2        2         0.507
    X2        3         -0.635
    X2        4         1.408
    X3        1         -20130
    X3        4         -1.005
    X4        1         -20244.9
    X0        3         0.747
    X0        4         -1.115
RHS
    RHS       1         -25
    RHS       2         -2.246
    RHS       3         -4.359
    RHS       4         0.985
BOUNDS
 LO BND       X2        -1
 UP BND       X2        5
 UP BND       X4        7
 LO BND       X0        -9
 UP BND       X0        7
QUADOBJ
    X1        X1        8136578
    X1        X2        8184986
    X2        X2        8233682
    X1        X3        8120442
    X2        X3        8168754
    X3        X3        8104338
    X1        X4        8164816
    X2        X4        8213392
    X3        X4        8148624
    X4        X4        8193152
ENDATA
