NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         17435.625959999998
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -7607.599770000001
BOUNDS
 LO BND       X0        -8
 UP BND       X0        9
QUADOBJ
    X0        X0        54523.52874
ENDATA
