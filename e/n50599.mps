NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -81441.56580000003
    X1        1         -5668.376
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -48196.719300000004
BOUNDS
 LO BND       X0        -4
 UP BND       X0        1
 UP BND       X1        9
QUADOBJ
    X0        X0        69760.87219999998
    X0        X1        4379.48
    X1        X1        602.104
ENDATA
