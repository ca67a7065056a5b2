NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -690200080
    X2        1         -19221134000
    X1        1         -5425232360
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -27872444551
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        43526923200
    X0        X2        -2279082000
    X2        X2        75685981200
    X0        X1        14178064400
    X2        X1        57696807200
    X1        X1        74148617200
ENDATA
