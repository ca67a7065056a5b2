NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         8120992000
    X3        1         -5.17e+08
    X0        1         1301150000
    X1        1         35175159520
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -39813205700
BOUNDS
 FR BND       X2
 FR BND       X3
 FR BND       X0
 FR BND       X1
QUADOBJ
    X2        X2        44161660000
    X2        X3        5652800000
    X3        X3        5900500000
    X2        X0        -5183070000
    X3        X0        -7918740000
    X0        X0        17291277700
    X2        X1        13503028200
    X3        X1        -1472040000
    X0        X1        4477356800
    X1        X1        20572161602
ENDATA
