* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 G  2
 L  4
COLUMNS
    X1        1         -39186356.899259254
    X1        2         -1.156
    X2        1         -449922
RHS
    RHS       1         -92628.39839395332
    RHS       2         1.9359481481481482
    RHS       4         -5.233740740740741
BOUNDS
 FR BND       X1
 FR BND       X2
QUADOBJ
    X1        X1        12151080132
    X1        X2        4048938062.3999996
    X2        X2        4048596121.6799994
ENDATA
