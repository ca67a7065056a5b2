NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -14274.991000000004
    X1        1         -43440.35999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -13596.885499999999
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        7982.089800000002
    X0        X1        -22903.875999999997
    X1        X1        19907368.4496
ENDATA
