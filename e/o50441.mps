NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         38099.295620000004
    X1        1         -2933370.2638000003
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -33742.850419999995
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        212004.25866
    X0        X1        170696.836
    X1        X1        16997232286.992401
ENDATA
