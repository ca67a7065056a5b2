NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         13762660.076
    X2        1         13738347.264600001
    X4        1         13814702.155000001
    X0        1         0
    X3        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -23387.5849
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X4
 FR BND       X0
 FR BND       X3
QUADOBJ
    X1        X1        4049388023.12
    X1        X2        4042234463.652
    X2        X2        4035093541.5042
    X1        X4        4064700366.1
    X2        X4        4057519756.185
    X4        X4        4080070611.125
ENDATA
