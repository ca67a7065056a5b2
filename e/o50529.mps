* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 L  3
 G  4
COLUMNS
    X1        1         68886.28715797374
    X1        3         0.212
    X1        4         -0.477
    X4        1         312.3927579737335
    X4        3         -0.584
    X5        1         472.3879099437148
    X5        3         -0.309
    X0        1         52640.1952
    X0        3         0.311
    X2        1         -2072.2
    X2        4         -1.146
RHS
    RHS       1         -25126.125346092947
    RHS       3         0.414
    RHS       4         3.353
BOUNDS
 FR BND       X1
 FR BND       X4
 FR BND       X5
 FR BND       X0
 FR BND       X2
QUADOBJ
    X1        X1        106485.2544
    X1        X4        983.03
    X4        X4        38373.3925
    X1        X5        -249.26
    X4        X5        -3197.2838
    X5        X5        988.9196000000001
    X1        X0        81737.6152
    X4        X0        27958.7702
    X5        X0        -199.29600000000002
    X0        X0        89788.6685
    X1        X2        -3315.2
    X4        X2        -622.02
    X5        X2        186.84
    X0        X2        -2543
    X2        X2        136
ENDATA
