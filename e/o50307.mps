NAME          
ROWS
 N  1
 L  2
 G  3
COLUMNS
    X0        1         0.027820020199999997
    X0        3         -0.861
    X1        1         -2971.357019588
    X1        2         1.369
RHS
    RHS       1         -7.10251166722
    RHS       2         1.291
    RHS       3         -1.548
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        0.16967794344
    X0        X1        -40466.51134337
    X1        X1        31184940727.949547
ENDATA
