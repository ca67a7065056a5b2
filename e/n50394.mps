NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -261.15199999999993
    X2        1         -38.93000000000001
    X3        1         -1015.186
    X4        1         1621.11
    X5        1         14
    X1        1         -173.18
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -7320.790099999999
BOUNDS
 LO BND       X2        -3
 UP BND       X2        6
 FR BND       X4
QUADOBJ
    X0        X0        53.92
    X0        X2        -80
    X2        X2        128
    X0        X3        73.96000000000001
    X2        X3        -92.8
    X3        X3        132.26
    X0        X4        -1342.8999999999996
    X2        X4        2130.72
    X3        X4        -1590.3719999999996
    X4        X4        35500.49779999999
    X0        X5        -20
    X2        X5        32
    X3        X5        -23.2
    X4        X5        532.68
    X5        X5        8
    X0        X1        2.8
    X3        X1        11.4
    X4        X1        -8
    X1        X1        2
ENDATA
