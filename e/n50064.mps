* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         0.4274909892340425
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -2.3874407612415576
BOUNDS
 FR BND       X1
QUADOBJ
    X1        X1        0.07937702879999999
ENDATA
