NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         12877571.879999999
    X0        1         1580.0439999999996
    X1        1         13420818.357399998
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -26315.578100000002
BOUNDS
 LO BND       X2        -5
 UP BND       X2        9
 FR BND       X0
QUADOBJ
    X2        X2        28318684917.78
    X2        X0        -23946182.159999996
    X0        X0        66061.6656
    X2        X1        16168633200.48
    X0        X1        -23937089.952000003
    X1        X1        16165356086.354
ENDATA
