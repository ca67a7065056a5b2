NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         4303858000
    X1        1         292080000
    X2        1         -5148314400
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -264788000
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        38299926500
    X0        X1        3316140000
    X1        X1        428400000
    X0        X2        -44942340200
    X1        X2        -3719352000
    X2        X2        52945945360
ENDATA
