NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -3318080000
    X2        1         407200000
    X1        1         109464000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         188579993
BOUNDS
 LO BND       X1        -5
 UP BND       X1        3
QUADOBJ
    X0        X0        -46348040000
    X0        X2        -555052000
    X2        X2        -5969610882
    X0        X1        1830852000
    X2        X1        265498800
    X1        X1        -82378000
ENDATA
