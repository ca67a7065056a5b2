NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         13547.5896
    X1        1         -23452.067199999998
    X2        1         17721.7692
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -17743.2268
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        13415.86034
    X0        X1        -2431.62956
    X1        X1        32126.471439999998
    X0        X2        13975.015199999996
    X1        X2        2518.4816
    X2        X2        27967.488399999995
ENDATA
