NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -458.846
    X1        1         -521.8995999999999
    X2        1         113056.84153999996
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         29388.744369999997
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        -9148.844200000001
    X0        X1        -885.1784000000001
    X1        X1        -3661.2506
    X0        X2        4420.3798
    X1        X2        -119.46679999999995
    X2        X2        -219596.31854
ENDATA
