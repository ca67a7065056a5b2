NAME          
ROWS
 N  1
 G  2
 L  3
 L  4
COLUMNS
    X0        1         -60178812800
    X0        2         -0.853
    X0        3         0.823
    X0        4         0.619
    X1        1         3485477200
    X1        2         -0.373
RHS
    RHS       1         -31994855450
    RHS       2         -1.998
    RHS       3         4.924
    RHS       4         0.993
BOUNDS
 LO BND       X0        -8
 UP BND       X0        7
 FR BND       X1
QUADOBJ
    X0        X0        71592677600
    X0        X1        -3767842399.5
    X1        X1        453618400
ENDATA
