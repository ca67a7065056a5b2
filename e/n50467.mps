NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         7393.051600000001
    X2        1         1117.475
    MARKER    'MARKER'                 'INTORG'
    X3        1         6938.6455000000005
    X4        1         6268.960399999999
    MARKER    'MARKER'                 'INTEND'
    X5        1         14742.598
    X0        1         3554.8954000000003
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -11468.893650000002
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
 FR BND       X5
 FR BND       X0
QUADOBJ
    X1        X1        57352.01040000001
    X1        X2        -801.5840000000001
    X2        X2        833.1860000000001
    X1        X3        1085.0084000000002
    X2        X3        8308.6114
    X3        X3        94421.52746000003
    X1        X4        21845.764800000004
    X2        X4        703.7079999999999
    X3        X4        -129.4467999999999
    X4        X4        21932.2832
    X1        X5        1551.72
    X2        X5        505.524
    X3        X5        3787.6643999999997
    X4        X5        -68.264
    X5        X5        10337.7424
    X1        X0        15661.936800000001
    X2        X0        399.63
    X3        X0        -497.889
    X4        X0        14993.879200000001
    X5        X0        -536.996
    X0        X0        10292.6692
ENDATA
