NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         1076516.6020000004
    X2        1         1035454.8144800001
    X0        1         20102.02192
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -23399.40608
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        72113157.05000001
    X1        X2        71109412.19600001
    X2        X2        70142059.91344
    X1        X0        540581.5639999999
    X2        X0        522940.57176
    X0        X0        8762.745040000002
ENDATA
