NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -4403.7699999999995
    X1        1         5269.3200000000015
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         23603.749999999996
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -113744.1385
    X0        X1        118075.36600000002
    X1        X1        -141065.11
ENDATA
