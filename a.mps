NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X         1         1
    X         2         1
RHS
    RHS       2         3
BOUNDS
ENDATA
