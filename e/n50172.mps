NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -662158000
    X1        1         5666842000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -21226925300
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        1664295200
    X0        X1        -2681600000
    X1        X1        20527576000
ENDATA
