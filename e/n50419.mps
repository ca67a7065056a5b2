NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -0.206241308
    X1        1         -0.0025433599999999997
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.0383237627
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        2.26066517646
    X0        X1        6.440000000000001e-05
    X1        X1        0.000146
ENDATA
