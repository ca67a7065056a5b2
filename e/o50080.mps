NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -1522.8999999999999
    X1        1         -652654.758
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -22790.655000000002
BOUNDS
 FR BND       X1
QUADOBJ
    X0        X0        51
    X0        X1        23225.800000000003
    X1        X1        13084343.175200002
ENDATA
