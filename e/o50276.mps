NAME          
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         1470976000
    X0        2         0.035
    MARKER    'MARKER'                 'INTEND'
    X1        1         -1659301600
    X1        2         -0.153
    X1        4         1.186
    MARKER    'MARKER'                 'INTORG'
    X3        1         -1740130800
    X3        3         0.134
    X3        4         -0.734
    X4        1         52120400
    X4        3         0.961
    MARKER    'MARKER'                 'INTEND'
    X2        1         -1633008000
    X5        1         -5004858400
    X5        2         -0.488
    X5        4         -0.08
RHS
    RHS       1         -12209629900
    RHS       2         -1.371
    RHS       3         -3.304
    RHS       4         -2.047
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X2
 FR BND       X5
QUADOBJ
    X0        X0        84140569840
    X0        X1        3057363920
    X1        X1        18423242520
    X0        X3        526034000
    X1        X3        -7728207000
    X3        X3        3570631000
    X0        X4        52748000
    X1        X4        -175920240
    X3        X4        84988000
    X4        X4        220405760
    X0        X2        -47292287040
    X1        X2        -2990512160
    X3        X2        11240400
    X4        X2        248398160
    X2        X2        36928463200
    X0        X5        -3382627184
    X1        X5        34151374028
    X3        X5        -14028380000
    X4        X5        2873579720
    X2        X5        6492883524
    X5        X5        141327028403.4
ENDATA
