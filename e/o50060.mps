NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -2497.68
    X1        1         -109525.33999999998
    X3        1         -83376.59199999999
    X4        1         -74289.59999999999
    X2        1         -57473.2
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -233.82
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X2
QUADOBJ
    X0        X0        40781.41
    X0        X1        565973.9020000001
    X1        X1        29008574.720200002
    X0        X3        175670.368
    X1        X3        23212612.072399996
    X3        X3        21660528.661599997
    X0        X4        604100.884
    X1        X4        21136705.9744
    X3        X4        15318148.524799999
    X4        X4        29658946.116799995
    X0        X2        -57018.8
    X1        X2        16354739.84
    X3        X2        15540724.44
    X4        X2        8173651.2
    X2        X2        16352467.28
ENDATA
