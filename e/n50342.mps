NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.01644548
    X1        1         0.5808653659999999
    MARKER    'MARKER'                 'INTORG'
    X3        1         -0.15871022
    MARKER    'MARKER'                 'INTEND'
    X4        1         0.595376516
    MARKER    'MARKER'                 'INTORG'
    X2        1         0
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -3.0001813
BOUNDS
 LO BND       X0        -8
 UP BND       X0        7
 LO BND       X3        -8
 UP BND       X3        4
 FR BND       X2
QUADOBJ
    X0        X0        0.000675304
    X0        X1        0.0056396932
    X1        X1        0.14200974546
    X0        X3        -0.00022568399999999998
    X1        X3        -0.0275239578
    X3        X3        0.0123852596
    X0        X4        0.0025502232
    X1        X4        0.11143521036000001
    X3        X4        -0.029645644399999997
    X4        X4        0.09890260616
ENDATA
