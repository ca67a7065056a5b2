NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         52.28999999999999
    X1        1         -29477.399999999998
    X2        1         2.9
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -53.29
BOUNDS
 LO BND       X1        -4
 UP BND       X1        9
QUADOBJ
    X0        X0        36.98
    X0        X1        17363.399999999998
    X1        X1        8152722
ENDATA
