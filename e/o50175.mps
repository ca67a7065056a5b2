NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         88.445
    X1        1         0.9199999999999999
    X2        1         -3.88
    X3        1         35.699999999999996
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -13.024999999999999
BOUNDS
 FR BND       X0
 FR BND       X3
QUADOBJ
    X0        X0        387.30249999999995
    X0        X1        46
    X1        X1        21.159999999999997
    X0        X2        -194
    X1        X2        -89.23999999999998
    X2        X2        376.35999999999996
    X0        X3        119.14999999999999
    X3        X3        49
ENDATA
