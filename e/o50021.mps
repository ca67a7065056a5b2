NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         594.9319999999998
    X1        1         554486.8999999999
    X2        1         557488.52
    X3        1         926232.98
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -29711.672999999995
BOUNDS
 LO BND       X0        -9
 UP BND       X0        2
 FR BND       X2
 FR BND       X3
QUADOBJ
    X0        X0        177.39999999999998
    X0        X1        -12453.439999999999
    X1        X1        20639244.32
    X0        X2        -11484.023999999998
    X1        X2        20264464.568
    X2        X2        19902775.2088
    X0        X3        -29871.6
    X1        X3        16310271.2
    X2        X3        16077962.32
    X3        X3        24539050
ENDATA
