NAME          
ROWS
 N  1
 G  2
COLUMNS
    X1        1         754.8730134919997
    X2        1         732.0501612
    X2        2         -0.372
    X0        1         0.00056218
    X0        2         -0.426
RHS
    RHS       1         -0.0314614153
    RHS       2         4.721
BOUNDS
 FR BND       X1
 FR BND       X2
 FR BND       X0
QUADOBJ
    X1        X1        61206420.59271056
    X1        X2        24481484.5357494
    X2        X2        24481583.948138002
    X1        X0        8.0809792
    X2        X0        -15.660072
    X0        X0        0.000132
ENDATA
