NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         346271000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         164999993
BOUNDS
QUADOBJ
    X0        X0        -4166704200
ENDATA
