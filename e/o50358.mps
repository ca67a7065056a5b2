NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -949300.1200000001
    X2        1         -542382
    X3        1         -4101736.4299999997
    X0        1         908.446
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -1304.5059
BOUNDS
 LO BND       X0        -7
 UP BND       X0        7
QUADOBJ
    X1        X1        6071983775.4432
    X1        X2        4064982375.6800003
    X2        X2        4083097344.5
    X1        X3        6068318628.5199995
    X2        X3        4061115571.75
    X3        X3        10115197178.375
    X1        X0        -7402565.8
    X3        X0        -6647189.85
    X0        X0        27201.37
ENDATA
