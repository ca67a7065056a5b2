NAME          
OBJSENSE
    MAX
ROWS
 N  OBJ
 L  R1
COLUMNS
    C1        OBJ       1
    C1        R1        1
RHS
    RHS       R1        2
BOUNDS
ENDATA
