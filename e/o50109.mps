NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -23895.2128
    X1        1         -2183.6808000000005
    X2        1         421.58000000000004
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -60746.151860000005
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        113283.34400000001
    X0        X1        7670.544000000002
    X1        X1        522.144
    X2        X2        568.82
ENDATA
