NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 L  3
 G  4
COLUMNS
    X0        1         9217521600
    X0        2         -1.184
    X0        3         -0.472
    X1        1         -17161241800
    X1        2         -1.108
    X1        4         -0.507
RHS
    RHS       1         33895109493
    RHS       2         -4.856
    RHS       3         -3.21
    RHS       4         4.681
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -245274510642
    X0        X1        -54303182400
    X1        X1        -61047535140
ENDATA
