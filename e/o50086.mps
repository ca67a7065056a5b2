NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         502688.976
    X2        1         -59890.82799999999
    X3        1         880959.9918
    X0        1         848.1599999999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -25251.955749999997
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        77803567.71514001
    X1        X2        59667383.94612001
    X2        X2        57905814.49896
    X1        X3        63841916.2628
    X2        X3        54098171.26640001
    X3        X3        70285656.2498
    X1        X0        24199.2
    X2        X0        -8095.2
    X3        X0        -8794.080000000002
    X0        X0        264
ENDATA
