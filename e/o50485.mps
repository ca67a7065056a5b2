NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -780.0600000000002
    MARKER    'MARKER'                 'INTORG'
    X3        1         160924.84000000003
    MARKER    'MARKER'                 'INTEND'
    X4        1         135064.80000000002
    MARKER    'MARKER'                 'INTORG'
    X5        1         708568.032
    MARKER    'MARKER'                 'INTEND'
    X2        1         530824.8176000001
    X1        1         514209.24000000005
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -7724.8338
BOUNDS
 FR BND       X0
 PL BND       X3
 LO BND       X4        -7
 UP BND       X4        9
 PL BND       X5
 LO BND       X1        -6
 UP BND       X1        4
QUADOBJ
    X0        X0        563.614
    X0        X3        -56467.92000000001
    X3        X3        68493404.7
    X0        X4        61529.52
    X3        X4        30419594.400000002
    X4        X4        30434601.6
    X0        X5        -69189
    X3        X5        60346239.28
    X4        X5        30254515.200000003
    X5        X5        85028634.614
    X0        X2        -157691.78000000003
    X3        X2        38081180.7
    X5        X2        54365684.419999994
    X2        X2        61936935.0136
    X0        X1        -150672.6
    X3        X1        38200627.8
    X5        X1        46664050.34
    X2        X1        54196437.120000005
    X1        X1        54699409.400000006
ENDATA
