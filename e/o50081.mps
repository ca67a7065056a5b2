* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 L  3
COLUMNS
    X1        1         2898688276.1061945
    X1        3         0.961
    X3        1         -922844400
    X3        3         -0.8
    X0        1         0
RHS
    RHS       1         -71864452421.72137
    RHS       3         -20.078469026548674
BOUNDS
 FR BND       X1
 FR BND       X3
 FR BND       X0
QUADOBJ
    X1        X1        174722400
    X1        X3        23441600
    X3        X3        37003131940
ENDATA
