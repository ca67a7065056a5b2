NAME          
ROWS
 N  1
 L  2
 L  3
COLUMNS
    X0        1         -5094422400
    X0        3         1.48
    X1        1         4741508800
    X1        2         -0.163
    X1        3         1.175
RHS
    RHS       1         -1488314400
    RHS       2         -1.796
    RHS       3         2.794
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        191512690400
    X0        X1        -28376168000
    X1        X1        129545568800
ENDATA
