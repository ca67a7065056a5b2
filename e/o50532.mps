NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X1        1         -582322
    X1        2         0.193
    X1        3         1.451
    X0        1         76.56
    X0        2         -0.607
    X2        1         -607914.2013999999
    X2        2         0.201
RHS
    RHS       1         159.9171
    RHS       2         -0.471
    RHS       3         2.467
BOUNDS
 FR BND       X1
 FR BND       X0
 FR BND       X2
QUADOBJ
    X1        X1        -14148217127.664999
    X1        X0        -783053.94
    X0        X0        -151.37999999999997
    X1        X2        -8117125762.120001
    X0        X2        -783031.32
    X2        X2        -8133036396.6338005
ENDATA
