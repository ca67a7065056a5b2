NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X1        1         40405952800
    X1        2         -1.031
    X1        3         -1.298
    X0        1         5696242000
    X0        3         1.286
RHS
    RHS       1         -79869103820
    RHS       2         3.744
    RHS       3         0.96
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        66300444800
    X1        X0        6110960000
    X0        X0        59719669200
ENDATA
