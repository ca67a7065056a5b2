NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         698493500
    X3        1         -2857449220
    X1        1         0
    X2        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -25201562500
BOUNDS
 FR BND       X0
 FR BND       X3
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        9680000
    X0        X3        -39600000
    X3        X3        1.62e+08
ENDATA
