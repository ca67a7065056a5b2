NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -0.0038755199999999995
    X2        1         0.00046330000000000004
    X0        1         0.002437224
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -9.00009176
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        0.1314310518
    X1        X2        -0.021122503
    X2        X2        0.006224885
    X1        X0        -0.075083172
    X2        X0        0.0011474999999999996
    X0        X0        0.08931882239999997
ENDATA
