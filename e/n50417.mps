* Variables that are not here, as the model fixes their values: 1
NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  3
 G  4
COLUMNS
    X0        1         0.3133469357991292
    X0        3         -1.069
RHS
    RHS       1         -4.799906052930916
    RHS       3         5.452827285921625
    RHS       4         -1.166843251088534
BOUNDS
 LO BND       X0        -5
 UP BND       X0        5
QUADOBJ
    X0        X0        -0.054598136
ENDATA
