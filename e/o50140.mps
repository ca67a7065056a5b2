NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         367915.80999999994
    X3        1         52598.3818
    X1        1         376120.1238
    X0        1         19.509999999999998
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         5491.855
BOUNDS
 LO BND       X3        -3
 UP BND       X3        9
QUADOBJ
    X2        X2        -54404792.72399999
    X2        X3        -15676280.48
    X3        X3        -22138166.187400002
    X2        X1        -8748358.37
    X3        X1        -7574204.456
    X1        X1        -17590642.6258
    X2        X0        20174
    X3        X0        18235.309999999998
    X1        X0        -2021.2
    X0        X0        -50.5
ENDATA
