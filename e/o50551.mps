NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         1772.88
    X5        1         -259.068
    X0        1         884.52
    X2        1         140.96000000000004
    X4        1         1672.432
    X3        1         -2303.923999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -262.11199999999997
BOUNDS
 LO BND       X1        -8
 UP BND       X1        9
 LO BND       X2        -3
 UP BND       X2        2
 LO BND       X4        -6
 UP BND       X4        6
QUADOBJ
    X1        X1        38650.6324
    X1        X5        -1268.569
    X5        X5        55969.17309999999
    X1        X0        724.9200000000001
    X5        X0        10840.5924
    X0        X0        7036.5448
    X1        X2        -13.11
    X5        X2        1652.747
    X2        X2        232.61
    X1        X4        902.3679999999999
    X5        X4        -37767.673599999995
    X0        X4        16
    X2        X4        -1482.468
    X4        X4        36531.9684
    X1        X3        42759.9
    X5        X3        -6458.72
    X0        X3        1266.96
    X2        X3        -4036.7000000000003
    X4        X3        4266.51
    X3        X3        138242.9078
ENDATA
