NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         -3348293.528000001
    MARKER    'MARKER'                 'INTEND'
    X3        1         -1977223.4250000003
    MARKER    'MARKER'                 'INTORG'
    X0        1         -2383.96
    X2        1         201714.19000000006
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -352.20005000000003
BOUNDS
 FR BND       X1
 FR BND       X3
 FR BND       X0
 FR BND       X2
QUADOBJ
    X1        X1        31190723287.724564
    X1        X3        27151966862.944
    X3        X3        33238734719.9588
    X1        X0        17581774.829200003
    X3        X0        17942867.279999997
    X0        X0        19324.994
    X1        X2        8098435761.24
    X3        X2        14171069817.740002
    X0        X2        989786.82
    X2        X2        14165566569.8076
ENDATA
