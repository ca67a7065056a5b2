NAME          
ROWS
 N  1
 G  2
 E  3
 G  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -548.56
    X0        2         0.839
    X0        4         -1.369
    X2        1         -4564289.107999999
    X2        3         0.822
    MARKER    'MARKER'                 'INTEND'
    X3        1         -4701836.5356
    X3        3         0.178
    X1        1         -701808.144
    X1        3         0.18
RHS
    RHS       1         -2404.4588999999996
    RHS       2         3.827
    RHS       3         1.077
    RHS       4         -1.063
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X3
 FR BND       X1
QUADOBJ
    X0        X0        15995.7069
    X0        X2        6423935.98
    X2        X2        20241094477.8368
    X0        X3        -1043246.7862000002
    X2        X3        12128615036.960001
    X3        X3        16183785970.5316
    X0        X1        387025.8
    X2        X1        4048957350.5583997
    X3        X1        2024891983.8
    X1        X1        6071336164.7192
ENDATA
