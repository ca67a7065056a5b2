NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         68240230200
    X1        1         -28851296400
    X2        1         4078460000
    X3        1         21119520400
    X4        1         -32531275200
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -81233809420
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
QUADOBJ
    X0        X0        55300024200
    X0        X1        1879260000
    X1        X1        34722514000
    X0        X2        4331340000
    X1        X2        4666160000
    X2        X2        33974580000
    X0        X3        -1426800000
    X1        X3        -25462272000
    X2        X3        215466000
    X3        X3        24129015300
    X0        X4        -29112697200
    X2        X4        -4909522000
    X3        X4        -18402194300
    X4        X4        81488978500
ENDATA
