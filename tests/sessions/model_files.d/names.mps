NAME          NAMES
ROWS
 N  COST
 G  x1
 L  END
 E  A
COLUMNS
    a         COST         1.0   x1           1.0
    a         A            1.0
    A         COST         2.0   x1           1.0
    X1        COST         3.0   x1           1.0
    A.B       COST        -4.0   END          1.0
    A_B       COST        -5.0   END          2.0
    A_B       A            1.0
RHS
    RHS       x1           5.0   A            4.0
    RHS       END          7.0
RANGES
    RNG       x1           2.0
BOUNDS
 UP BND       a            3.0
 UP BND       A            1.5
 LO BND       X1           0.25
ENDATA
