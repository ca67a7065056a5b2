NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X1        1         -3886761000
    X1        2         -1.193
    X1        3         1.299
    X0        1         -1175218000
    X0        3         -0.614
RHS
    RHS       1         -43558252500
    RHS       2         -2.228
    RHS       3         -2.152
BOUNDS
 LO BND       X1        -8
 UP BND       X1        9
 FR BND       X0
QUADOBJ
    X1        X1        30094499400
    X1        X0        34080
    X0        X0        16000002
ENDATA
