NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -1077.48
    X1        1         -6037388.151999999
    X1        2         0.718
RHS
    RHS       1         -10368.399199999998
    RHS       2         2.66
BOUNDS
 LO BND       X0        -3
 UP BND       X0        5
 FR BND       X1
QUADOBJ
    X0        X0        6940.828799999999
    X0        X1        -4291331.829600001
    X1        X1        21088583658.727203
ENDATA
