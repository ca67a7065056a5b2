NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -1904427.85
    X2        1         -1928603.6372
    X3        1         -5158251.352
    X0        1         -10.92
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -1850.3479
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        31193730669.280003
    X1        X2        12164493979.960001
    X2        X2        12175307611.5858
    X1        X3        27139545162.08
    X2        X3        12162330782.788
    X3        X3        27137052275.920002
    X1        X0        270024
    X2        X0        270733.38
    X3        X0        269950.80000000005
    X0        X0        18
ENDATA
