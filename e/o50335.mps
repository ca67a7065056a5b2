NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -18.548000000000002
    X2        1         103413.64
    X1        1         32273.6
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -352.1169
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        10.320000000000002
    X0        X2        -12154.4
    X2        X2        24514892
    X0        X1        -12909.44
    X2        X1        16338510
    X1        X1        16274769.639999999
ENDATA
