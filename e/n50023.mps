NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         1963.7100999999993
    X2        1         -134624.79820000002
    X3        1         -14457.231800000001
    X0        1         64224.8104
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -97561.6989
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        6607.0531
    X1        X2        3922.838400000002
    X2        X2        103130.8376
    X1        X3        490.91
    X2        X3        4156.857999999999
    X3        X3        18086.4242
    X1        X0        2197.68
    X2        X0        -38914.77160000001
    X3        X0        -416.8119999999999
    X0        X0        32871.419599999994
ENDATA
