NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         569040000
    X1        1         872528000
    X2        1         806140000
    X3        1         -350908000
    X4        1         94840000
    X5        1         -758720000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -1124328200
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X3
 FR BND       X5
QUADOBJ
    X0        X0        1.44e+08
    X0        X1        220800000
    X1        X1        338560000
    X0        X2        2.04e+08
    X1        X2        312800000
    X2        X2        2.89e+08
    X0        X3        -88800000
    X1        X3        -136160000
    X2        X3        -125800000
    X3        X3        54760000
    X0        X4        2.4e+07
    X1        X4        36800000
    X2        X4        3.4e+07
    X3        X4        -14800000
    X4        X4        4e+06
    X0        X5        -1.92e+08
    X1        X5        -294400000
    X2        X5        -2.72e+08
    X3        X5        118400000
    X4        X5        -3.2e+07
    X5        X5        2.56e+08
ENDATA
