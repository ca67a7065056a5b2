NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -0.0045100252
    X1        1         0.00349999
    MARKER    'MARKER'                 'INTEND'
    X2        1         0.0008688000000000001
    X3        1         0.0026122176
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.000234142
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
QUADOBJ
    X0        X0        0.17592574986
    X0        X1        -0.0070073484
    X1        X1        0.0678666482
    X0        X2        -0.00022824
    X1        X2        0.00221052
    X2        X2        0.007984819999999998
    X0        X3        -0.07641412428
    X1        X3        0.00055263
    X2        X3        -0.0009884
    X3        X3        0.03341062264
ENDATA
