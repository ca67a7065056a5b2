NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -96857.95580000003
    X1        1         406750.6056
    X2        1         -904836.0299999999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -185016.847
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        283097.09666000004
    X0        X1        1316466.934
    X1        X1        74613637.85280001
    X0        X2        1309363.341
    X1        X2        66949271.620000005
    X2        X2        74978945.89
ENDATA
