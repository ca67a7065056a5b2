NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         4.8e+07
    X1        1         -62271259120
    X2        1         -655178480
    X3        1         -1997960104
    X4        1         -100777743920
    X5        1         -5512475280
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         16644254113
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
 FR BND       X5
QUADOBJ
    X0        X0        -1.44e+08
    X0        X1        -46080000
    X1        X1        -117768640320
    X0        X2        -4525680000
    X1        X2        -5157284640
    X2        X2        -142478321360
    X0        X3        2768160000
    X1        X3        -1202071052
    X2        X3        86935350492
    X3        X3        -53384875423.4
    X0        X4        -254160000
    X1        X4        -186120531520
    X2        X4        -15275177040
    X3        X4        2607094868
    X4        X4        -317743783120
    X0        X5        -79680000
    X1        X5        -7259723120
    X2        X5        -4246758960
    X3        X5        -2276986488
    X4        X5        -1246417520
    X5        X5        -120855790800
ENDATA
