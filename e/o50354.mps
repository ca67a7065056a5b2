NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         112549462000
    X2        1         -1184300000
    X3        1         1884986350
    X4        1         1.96e+08
    X5        1         16349686000
    X0        1         1897791500
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -49570285000
BOUNDS
 LO BND       X1        -5
 UP BND       X1        9
QUADOBJ
    X1        X1        133333323800
    X1        X2        740240000
    X2        X2        7954579200
    X1        X3        -7809298000
    X2        X3        -1373300000
    X3        X3        18948270000
    X1        X4        -802600000
    X2        X4        -1.4e+08
    X3        X4        1.946e+09
    X4        X4        2e+08
    X1        X5        19087934000
    X2        X5        -667168000
    X3        X5        -1736398000
    X4        X5        -1.6e+08
    X5        X5        5214200000
    X1        X0        2152200000
    X2        X0        -395040000
    X3        X0        22200000
    X5        X0        59880000
    X0        X0        9e+07
ENDATA
