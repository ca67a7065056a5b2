NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
COLUMNS
    X0        1         36627794800
    X0        2         0.355
    X1        1         -69253400800
RHS
    RHS       1         87929182393
    RHS       2         1.769
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        -59198369000
    X0        X1        -289764000
    X1        X1        -79151485200
ENDATA
