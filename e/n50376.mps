NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         0.0001752
    X1        1         -1314.0000876
    X2        1         -1313.999974596
    X3        1         0
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.00010658
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
QUADOBJ
    X0        X0        0.000144
    X0        X1        -1080.000072
    X1        X1        8100001080.000035
    X0        X2        -1079.99997912
    X1        X2        8100000383.399988
    X2        X2        8099999686.800002
ENDATA
