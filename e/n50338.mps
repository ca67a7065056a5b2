* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 G  3
COLUMNS
    X1        1         -26588537147.687405
    X1        3         -1.208
RHS
    RHS       1         -62008075752.61886
    RHS       3         -4.677532695374801
BOUNDS
QUADOBJ
    X1        X1        259845588700
ENDATA
