NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         2297541000
    X2        1         9821878710
    X3        1         -317219999
    X5        1         -93662238400
    X0        1         1120002000
    X4        1         -14496204000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -47082731300
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X5
 FR BND       X0
 FR BND       X4
QUADOBJ
    X1        X1        281780000
    X1        X2        -366650000
    X2        X2        11968976200
    X1        X3        96960000
    X2        X3        -30196748000
    X3        X3        138463830000
    X1        X5        -3241600000
    X2        X5        -1412660000
    X3        X5        981620000
    X5        X5        109924195600
    X1        X0        -1427104000
    X2        X0        1409520000
    X3        X0        -989928000
    X5        X0        -1564640000
    X0        X0        61219587200
    X1        X4        453650000
    X2        X4        -8261226600
    X3        X4        -28600000
    X5        X4        1183660000
    X0        X4        -2660560000
    X4        X4        12816992200
ENDATA
