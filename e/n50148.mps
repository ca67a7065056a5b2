NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.010012000000000002
    X1        1         2.1e-05
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         2.9000290000000004
BOUNDS
 FR BND       X0
 LO BND       X1        -2
 UP BND       X1        4
QUADOBJ
    X0        X0        -2.000018
    X0        X1        -0.4958
    X1        X1        -8.819999999999999e-06
ENDATA
