* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 G  3
COLUMNS
    X0        1         -1823268509.3167703
    X0        3         1.242
    X1        1         6886400923.229815
RHS
    RHS       1         -27990755990.55774
    RHS       3         4.435
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        201120000
    X0        X1        -247576000
    X1        X1        865334500
ENDATA
