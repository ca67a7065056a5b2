NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.001865763500000001
    X3        1         -4958.559846040497
    X2        1         -5858.549149645999
    X1        1         -395.9960960999998
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0016507482500000001
BOUNDS
 FR BND       X0
 FR BND       X3
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        0.09685180770000001
    X0        X3        5429.258486667903
    X3        X3        33209972037.047173
    X0        X2        -19725.75230265
    X3        X2        21059986927.502342
    X2        X2        21060003362.400543
    X0        X1        19931.39828954
    X3        X1        12149990972.998589
    X2        X1        4049999810.999903
    X1        X1        31185003432.600235
ENDATA
