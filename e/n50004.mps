NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -16932.915
    X1        1         7928681.068000002
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -4556.004100000001
BOUNDS
QUADOBJ
    X0        X0        154742.39539999998
    X0        X1        -40878514.808
    X1        X1        16213647885.7778
ENDATA
