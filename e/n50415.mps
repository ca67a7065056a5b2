NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         4744702.8149999995
    X2        1         -1873242.56
    X0        1         -4151.22
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -35545.82890000001
BOUNDS
 FR BND       X1
 LO BND       X2        -9
 UP BND       X2        2
QUADOBJ
    X1        X1        16222717707.065
    X1        X2        4064202530.74
    X2        X2        12175266990.42
    X1        X0        451197.5
    X2        X0        539904
    X0        X0        462.35999999999996
ENDATA
