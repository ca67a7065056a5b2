NAME          BROKEN
ROWS
 N  COST
 G  R1
COLUMNS
    X         COST         1.0   R1           1.0
    Y         COST         1.0   R2           1.0 [2J
ENDATA
