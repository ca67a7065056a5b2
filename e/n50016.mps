NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -97253.92962
    X0        2         -0.755
RHS
    RHS       1         -51296.086129999996
    RHS       2         -4.811
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        154350.52834000002
ENDATA
