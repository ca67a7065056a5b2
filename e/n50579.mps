NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -4537225200
    X1        1         1621342800
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -108625090270
BOUNDS
QUADOBJ
    X0        X0        96936142400
    X0        X1        -76013468800
    X1        X1        60060186400
ENDATA
