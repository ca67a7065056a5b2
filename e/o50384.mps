NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         36188.979199999994
    MARKER    'MARKER'                 'INTEND'
    X2        1         1308872.559
    X3        1         1899649.4420000003
    MARKER    'MARKER'                 'INTORG'
    X1        1         422354.9182000001
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -89865.01209999999
BOUNDS
 PL BND       X0
 FR BND       X3
 PL BND       X1
QUADOBJ
    X0        X0        24945.055199999995
    X0        X2        56860.004
    X2        X2        30387565.5683
    X0        X3        506980.172
    X2        X3        29444669.830000006
    X3        X3        36767469.42
    X0        X1        454672.97399999993
    X2        X1        4666684.340500001
    X3        X1        12399302.510000002
    X1        X1        12545519.2401
ENDATA
