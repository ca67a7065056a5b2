* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 L  3
 G  4
COLUMNS
    X1        1         0.0026138063095238096
    X1        3         0.238
    X1        4         1.153
    X2        1         0.014774414285714285
    X2        4         -1.17
RHS
    RHS       1         -0.0030272317095379818
    RHS       3         -0.8436369047619048
    RHS       4         4.522
BOUNDS
 FR BND       X1
 FR BND       X2
QUADOBJ
    X1        X1        0.029283951199999998
    X1        X2        0.053309999999999996
    X2        X2        7.400004
ENDATA
