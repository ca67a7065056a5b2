NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         3314.32
    X1        1         -4536.023999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -19301.540800000002
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        289
    X1        X1        57977.8384
ENDATA
