NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         10183866200
    X1        1         -182477807280
    X2        1         3023888000
    X3        1         14148272000
    X4        1         269207232
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -145694693330
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
QUADOBJ
    X0        X0        39299542400
    X0        X1        -6283876000
    X1        X1        117756179840
    X0        X2        28610100400
    X1        X2        -1198624000
    X2        X2        79778238800
    X0        X3        2e+07
    X1        X3        -5717740000
    X2        X3        891454000
    X3        X3        48050697800
    X0        X4        -1118306600
    X1        X4        -83467896
    X2        X4        -3238709600
    X3        X4        -21266600
    X4        X4        136000007.4
ENDATA
