NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         221.89200000000005
    MARKER    'MARKER'                 'INTORG'
    X1        1         -27188.3
    MARKER    'MARKER'                 'INTEND'
    X2        1         -45606.8
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -74.765
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        12786.7196
    X0        X1        492725.60000000003
    X1        X1        31339320.632200003
    X0        X2        477215.4000000001
    X1        X2        31921578.479999997
    X2        X2        44748304.019999996
ENDATA
