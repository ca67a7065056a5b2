NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
 L  4
COLUMNS
    X0        1         0.14777200000000001
    X0        2         0.071
    X0        3         -0.454
    X0        4         -0.838
    X4        1         -0.000153
    X4        2         0.04
    X2        1         -0.005
    X2        3         -0.548
    X2        4         0.076
    X3        1         -0.001
    X3        2         -0.869
    X3        4         -1.059
    X1        3         -1.186
RHS
    RHS       1         -5.625e-05
    RHS       2         3.358
    RHS       3         4.147
    RHS       4         2.452
BOUNDS
 LO BND       X0        -3
 UP BND       X0        6
QUADOBJ
    X0        X0        5.408e-05
    X0        X4        0.00010608
    X4        X4        0.00020808000000000003
ENDATA
