NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         607.366
    X2        1         529.6120000000001
    X4        1         -625.76
    X3        1         14.819999999999999
    X0        1         -7
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -12.299999999999999
BOUNDS
 FR BND       X1
QUADOBJ
    X1        X1        46627.2098
    X1        X2        41455.7036
    X2        X2        36868.6952
    X1        X4        -2252.3940000000002
    X2        X4        -1375.9080000000001
    X4        X4        36081.8
    X1        X3        1190.0459999999998
    X2        X3        1058.772
    X4        X3        -16.38
    X3        X3        30.419999999999998
ENDATA
