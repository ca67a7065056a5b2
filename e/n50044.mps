NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         126
    X2        1         431.20000000000005
    X3        1         33.519999999999996
    X1        1         66.60000000000001
    X4        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -360.3
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X3
 FR BND       X1
 FR BND       X4
QUADOBJ
    X0        X0        81
    X0        X2        144
    X2        X2        374.4
    X0        X3        12.6
    X2        X3        4.639999999999997
    X3        X3        17.124
    X3        X1        18.5
    X1        X1        27.380000000000003
ENDATA
