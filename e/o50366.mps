NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -0.00019400000000000003
    X2        1         -0.019958
    X0        1         0.00095716
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.00024202
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        0.0006743599999999999
    X1        X2        0.034839999999999996
    X2        X2        4.0001
    X1        X0        -4.08e-05
    X2        X0        -0.00010200000000000001
    X0        X0        0.00010404000000000001
ENDATA
