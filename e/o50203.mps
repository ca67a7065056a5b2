NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -622.671
    X1        1         17762.347999999998
    X3        1         17140.01
    X4        1         28716.667999999998
    X2        1         -12143
    X5        1         -12976.199999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -56.795
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X2
 FR BND       X5
QUADOBJ
    X0        X0        6255.895700000001
    X0        X1        12551.15800000001
    X1        X1        16762998.2128
    X0        X3        13083.926000000021
    X1        X3        16553275.6
    X3        X3        16351241.05
    X0        X4        -99679.1148
    X1        X4        12248981.96
    X3        X4        12014517.168
    X4        X4        11807270.3024
    X0        X2        119537.44
    X1        X2        4073907.1999999997
    X3        X2        4104064.8000000003
    X2        X2        4096576
    X0        X5        127729.06199999999
    X1        X5        4353082.56
    X3        X5        4385306.79
    X2        X5        4377304.8
    X5        X5        4677271.289999999
ENDATA
