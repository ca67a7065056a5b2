NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -1981486700
    X0        1         -108192940
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -153670000
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        83658112400
    X1        X0        -1724959999.5
    X0        X0        130250000
ENDATA
