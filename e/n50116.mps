NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -193840000
    X1        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6065104050
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        1224352800
ENDATA
