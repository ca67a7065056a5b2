NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         21607440000
    X4        1         -364520000
    X0        1         -8940694000
    X3        1         6393066720
    X5        1         298108000
    X2        1         1856970000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -15647552000
BOUNDS
 FR BND       X1
 FR BND       X4
 FR BND       X0
 FR BND       X3
 FR BND       X5
 FR BND       X2
QUADOBJ
    X1        X1        64430380000
    X1        X4        -546600000
    X4        X4        249400000
    X1        X0        7504412000
    X4        X0        1368122000
    X0        X0        212880754660
    X1        X3        21009374200
    X4        X3        -82500000
    X0        X3        10190028200
    X3        X3        7204178202
    X1        X5        2901456000
    X4        X5        192136000
    X0        X5        12357712080
    X3        X5        1065469600
    X5        X5        27330298640
    X1        X2        -185400000
    X4        X2        -33300000
    X0        X2        -5645349000
    X3        X2        -60372000
    X5        X2        -15725228200
    X2        X2        9335178900
ENDATA
