NAME          
ROWS
 N  1
 L  2
 G  3
 G  4
COLUMNS
    X0        1         0.14122338699999998
    X0        2         -0.274
    X1        1         -32930.866383443994
    X1        2         0.76
    X1        3         -0.52
    X1        4         -0.855
RHS
    RHS       1         -0.18762087114999998
    RHS       2         -1.067
    RHS       3         -2.842
    RHS       4         -2.81
BOUNDS
 LO BND       X0        -7
 UP BND       X0        6
QUADOBJ
    X0        X0        0.2584326256
    X0        X1        -534.5101578427962
    X1        X1        32399931312.143215
ENDATA
