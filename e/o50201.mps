NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         280
    X1        1         -65215.170000000006
    X2        1         -148656.25
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -2517.56125
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        17
    X0        X1        -10063
    X1        X1        32557840.560000002
    X0        X2        -10085
    X1        X2        8140640
    X2        X2        8160850
ENDATA
