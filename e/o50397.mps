NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X2        1         -7541002000
    X3        1         6356951200
    MARKER    'MARKER'                 'INTEND'
    X1        1         134834052300
    X0        1         5612032000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -146071812330
BOUNDS
 FR BND       X2
 FR BND       X3
 FR BND       X1
 FR BND       X0
QUADOBJ
    X2        X2        37808154000
    X2        X3        -29712482400
    X3        X3        102485506240
    X2        X1        11044800000
    X3        X1        -22592960000
    X1        X1        84178006500
    X2        X0        -37313764000
    X3        X0        125842992800
    X1        X0        -14376440000
    X0        X0        191787048800
ENDATA
