NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X3        1         -25686.2578
    X4        1         35503.2228
    X0        1         28085.2848
    X2        1         -34771.347599999994
    X1        1         1048.7359999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -13332.3027
BOUNDS
 FR BND       X3
 LO BND       X4        -3
 UP BND       X4        9
QUADOBJ
    X3        X3        131624.2714
    X3        X4        98063.1208
    X4        X4        288431.0248
    X3        X0        -44506.6128
    X4        X0        -26
    X0        X0        42984.860799999995
    X3        X2        82.14000000000004
    X4        X2        -135817.2036
    X0        X2        73.604
    X2        X2        153822.27579999997
    X3        X1        -3071.96
    X4        X1        4198.012000000001
    X0        X1        155.75999999999976
    X2        X1        -5716.732
    X1        X1        35883.26
ENDATA
