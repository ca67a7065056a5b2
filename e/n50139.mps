NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -1030672290
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -44030000.5
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        56228194000
ENDATA
