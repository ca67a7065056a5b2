NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.000765688
    X1        1         197.99913975600003
    X2        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -4.84e-06
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        0.060565920800000006
    X0        X1        -15661.731954699602
    X1        X1        4049964808.2764487
ENDATA
