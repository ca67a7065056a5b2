NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         4518540600
    X1        1         -1202843400
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         44208026443
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -297387270340
    X0        X1        238920000
    X1        X1        -1570559000
ENDATA
