NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -41050.806930062805
    X0        1         0.00050892
    X3        1         2967.300362616
    X2        1         -38643.17824082202
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -6.9122817766
BOUNDS
 FR BND       X1
 FR BND       X0
 FR BND       X3
 FR BND       X2
QUADOBJ
    X1        X1        -23085013901.40362
    X0        X0        -0.00049761
    X0        X3        -2884.50036173
    X3        X3        -17010003947.400314
    X1        X2        -19034993738.698658
    X0        X2        -2663.9998224
    X3        X2        -14985001132.19986
    X2        X2        -34019978531.52442
ENDATA
