NAME          
ROWS
 N  1
 G  2
COLUMNS
    X1        1         287880.0000000001
    X1        2         1.437
    X2        1         -33673585.7216
    X0        1         2088.944
RHS
    RHS       1         -71611.1608
    RHS       2         3.441
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        20249748267.92
    X1        X2        16216119796.1
    X2        X2        24295994287.6166
    X1        X0        30286430
    X2        X0        29721633.754
    X0        X0        109072.6924
ENDATA
