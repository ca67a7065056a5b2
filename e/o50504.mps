NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -7860098200
    X0        2         -0.258
RHS
    RHS       1         -73385479130
    RHS       2         -0.727
BOUNDS
QUADOBJ
    X0        X0        120242017960
ENDATA
