NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         88062000
    X2        1         -1668273600
    X3        1         4503132800
    X1        1         48640598800
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         19902844494
BOUNDS
QUADOBJ
    X0        X0        -151194000
    X0        X2        110502600
    X2        X2        -208129983600
    X0        X3        -167580200
    X2        X3        97364852980
    X3        X3        -69311527460
    X0        X1        36400000
    X2        X1        -819280000
    X3        X1        1.6e+07
    X1        X1        -76804204800
ENDATA
