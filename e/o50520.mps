NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         70790.949035536
    X2        1         8836.201133544
    MARKER    'MARKER'                 'INTEND'
    X3        1         -52936.257027484804
    X0        1         -0.08867490968
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6.72988736002
BOUNDS
 PL BND       X1
 PL BND       X2
 LO BND       X0        -9
 UP BND       X0        3
QUADOBJ
    X1        X1        -27135006714.002674
    X1        X2        -10125002730.600433
    X2        X2        -10124999622.00014
    X1        X3        -10124982636.735546
    X2        X3        -8099982910.797755
    X3        X3        -25109963907.384506
    X1        X0        22957.020663202802
    X0        X0        -0.035195154640000004
ENDATA
