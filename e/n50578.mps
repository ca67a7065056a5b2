NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -63329514800
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -72545453900
BOUNDS
QUADOBJ
    X0        X0        74659183340
ENDATA
