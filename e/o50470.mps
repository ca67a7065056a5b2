NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         1.8e+07
    X1        1         796080000
    X2        1         35280000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -4e+06
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        40500000
    X0        X1        1791180000
    X1        X1        79217920800
    X0        X2        79380000
    X1        X2        3510712800
    X2        X2        155584800
ENDATA
