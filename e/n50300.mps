NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.0502095722
    X1        1         52668.446494749995
    X2        1         52167.199412044596
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.08727785944999998
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        0.41099869872
    X0        X1        47673.541120912
    X1        X1        25109998641.000114
    X0        X2        109324.8692401516
    X1        X2        25110023938.199738
    X2        X2        48195053422.229
ENDATA
