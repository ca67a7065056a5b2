NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         -88483170400
    X0        2         -0.386
RHS
    RHS       1         -65165787320
    RHS       2         2.656
BOUNDS
 FR BND       X0
QUADOBJ
    X0        X0        64315791601
ENDATA
