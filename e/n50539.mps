NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         1487.207869112
    X2        1         1503.3617047079997
    X0        1         -0.0069045800000000004
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.06571567419999999
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        32641889.328493424
    X1        X2        24481711.098679118
    X2        X2        24482338.59207596
    X1        X0        -65.44834567999999
    X2        X0        -76.7598366
    X0        X0        0.00037668
ENDATA
