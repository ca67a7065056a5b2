* Variables that are not here, as the model fixes their values: 1
NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X1        1         12426706190.47619
    X1        2         -1.348
RHS
    RHS       1         951581878578.8009
    RHS       2         11.123904761904763
BOUNDS
 FR BND       X1
QUADOBJ
    X1        X1        -249318458500
ENDATA
