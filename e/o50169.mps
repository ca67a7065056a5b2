NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 L  3
COLUMNS
    X1        1         44858792.97762
    X1        2         0.914
    X1        3         0.153
    X0        1         -68.28
    X0        2         0.332
RHS
    RHS       1         61171.06076999999
    RHS       2         -4.592
    RHS       3         -3.675
BOUNDS
 FR BND       X1
 FR BND       X0
QUADOBJ
    X1        X1        -27113132959.841858
    X1        X0        377874
    X0        X0        -42.480000000000004
ENDATA
