NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         130447194060
    X1        1         3023790000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -61440489120
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        138629130340
    X0        X1        382180000
    X1        X1        64135802600
ENDATA
