NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         16.36
    X1        1         -0.8800000000000001
    X2        1         -2.8000000000000003
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         65.29
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        -7.120000000000001
    X0        X1        -7.040000000000001
    X1        X1        -9.680000000000001
    X0        X2        -22.400000000000002
    X1        X2        -30.800000000000004
    X2        X2        -98
ENDATA
