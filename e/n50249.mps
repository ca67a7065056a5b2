NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         -15.352063999999999
    X3        1         -50.90405744
    X4        1         -50.906611752
    X1        1         8.079996
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.00011508
BOUNDS
 FR BND       X2
 FR BND       X3
 LO BND       X4        -5
 UP BND       X4        1
 FR BND       X1
QUADOBJ
    X2        X2        16321691.304134982
    X2        X3        16321653.732049601
    X3        X3        24482403.232109122
    X2        X4        16321759.701450339
    X3        X4        24483136.08731074
    X4        X4        24483868.99261111
    X2        X1        8160813.331991401
    X3        X1        8160779.800008001
    X4        X1        8160904.35314634
    X1        X1        8160791.920002
ENDATA
