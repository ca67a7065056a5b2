NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.002270826
    X1        1         1628.8283385227999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0755984993
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        0.00013633999999999999
    X0        X1        2.826839812000003
    X1        X1        28561551.341029547
ENDATA
