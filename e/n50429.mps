NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         1917378.2400000002
    MARKER    'MARKER'                 'INTORG'
    X3        1         1916096.3279999997
    MARKER    'MARKER'                 'INTEND'
    X0        1         -466.20000000000005
    X1        1         2330782.4400000004
    MARKER    'MARKER'                 'INTORG'
    X5        1         2331315.98
    X4        1         0
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         184.88
BOUNDS
 LO BND       X2        -6
 UP BND       X2        7
 FR BND       X3
 FR BND       X0
 PL BND       X5
 PL BND       X4
QUADOBJ
    X2        X2        -23089050374.160004
    X2        X3        -23116419349.632
    X3        X3        -23143877043.242397
    X2        X0        2997466.2
    X3        X0        2997579.42
    X0        X0        -599.4
    X2        X1        -14985932182.440002
    X3        X1        -14986498229.604
    X0        X1        2996720.2800000003
    X1        X1        -14982202930.536003
    X2        X5        -14989362615.980001
    X3        X5        -14989928792.717999
    X0        X5        2997406.26
    X1        X5        -14985632510.412
    X5        X5        -14989062875.354
ENDATA
