NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -18044.92424
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -28420.471520000003
BOUNDS
 LO BND       X0        -8
 UP BND       X0        4
QUADOBJ
    X0        X0        6178.747439999999
ENDATA
