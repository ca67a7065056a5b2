NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X0        1         57713.806500000006
    X0        2         -0.515
RHS
    RHS       1         -42844.18477
    RHS       2         3.491
BOUNDS
QUADOBJ
    X0        X0        39335.9625
ENDATA
