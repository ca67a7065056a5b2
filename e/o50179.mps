NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         8.4e-06
    MARKER    'MARKER'                 'INTEND'
    X1        1         -3.976000000000001e-05
    X3        1         0.00121786
    X4        1         6.132e-05
    X2        1         7.14e-05
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6.664e-05
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
 FR BND       X2
QUADOBJ
    X0        X0        2e-06
    X0        X1        7.2e-06
    X1        X1        7.592e-05
    X0        X3        6.6e-06
    X1        X3        -0.0008263400000000001
    X3        X3        0.014475180200000002
    X0        X4        1.46e-05
    X1        X4        5.256e-05
    X3        X4        4.818e-05
    X4        X4        0.00010658
    X1        X2        -5.1000000000000006e-05
    X3        X2        0.0008671020000000001
    X2        X2        5.202000000000001e-05
ENDATA
