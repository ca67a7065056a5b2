NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -385.124
    X1        1         -6543417.515
    X2        1         -6603077.3445
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -9930.23145
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        215.46000000000004
    X0        X1        -1270197.826
    X1        X1        22282169436.216
    X0        X2        -819785.12
    X1        X2        18250043096.270996
    X2        X2        20272813511.7933
ENDATA
