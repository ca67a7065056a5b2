NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         82703.30559999996
    X3        1         -30708428.395999998
    X1        1         -3470043.142
    X2        1         -4281672.154399999
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         51038.98819999999
BOUNDS
 FR BND       X0
 FR BND       X3
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        -68742.33639999999
    X0        X3        22393132.172
    X3        X3        -39207965179.6002
    X0        X1        -3621658.224000001
    X3        X1        -27085808606.340004
    X1        X1        -42099046786.64601
    X0        X2        -3396642.5248
    X3        X2        -31098982845.146004
    X1        X2        -42059337892.82721
    X2        X2        -50128677201.68464
ENDATA
