NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    X0        1         -190200000
    X0        2         1.134
    X0        3         -1.27
    X0        4         1.384
    X1        1         1078044000
RHS
    RHS       1         91169993
    RHS       2         -1.131
    RHS       3         -4.031
    RHS       4         2.339
BOUNDS
QUADOBJ
    X0        X0        -2.12e+08
    X0        X1        8.25e+08
    X1        X1        -12969360800
ENDATA
