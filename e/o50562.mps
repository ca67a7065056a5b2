NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
 E  3
 E  4
COLUMNS
    X0        1         27902.4866
    X0        3         -0.669
    X0        4         -1.111
    MARKER    'MARKER'                 'INTORG'
    X2        1         44042.5708
    X2        2         0.558
    X2        3         0.573
    X2        4         0.989
    MARKER    'MARKER'                 'INTEND'
    X1        1         -1510.0279999999998
RHS
    RHS       1         60894.68145
    RHS       2         -2.052
    RHS       3         3.316
    RHS       4         0.533
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        -29253.515199999994
    X0        X2        -15702.404799999998
    X2        X2        -27831.5684
    X0        X1        1311.3399999999997
    X2        X1        967.324
    X1        X1        -293.28
ENDATA
