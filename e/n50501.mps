NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -2766818.87
    X2        1         -559420.896
    X4        1         -2918926.3461
    MARKER    'MARKER'                 'INTORG'
    X5        1         -414025.69999999995
    MARKER    'MARKER'                 'INTEND'
    X3        1         -449975
    X0        1         286.77
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -933.2080500000001
BOUNDS
 FR BND       X2
 FR BND       X5
QUADOBJ
    X1        X1        14150747472.968199
    X1        X2        8126612218.943999
    X2        X2        12205190424.9096
    X1        X4        14183795939.5536
    X2        X4        12179150675.688
    X4        X4        18268273148.788902
    X1        X5        8098595921.599999
    X2        X5        8128743661.44
    X4        X5        8101332043.2
    X5        X5        8100720016
    X1        X3        4039336297.086
    X4        X3        4064208657.4280005
    X3        X3        4049694005.7800007
    X1        X0        -315021
    X2        X0        269944.19999999995
    X4        X0        -45835.169999999984
    X0        X0        67
ENDATA
