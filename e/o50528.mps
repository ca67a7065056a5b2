NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X0        1         37291.5998
    X1        1         466545.5762
    X2        1         74541.28
RHS
    RHS       1         23748.059699999994
    RHS       2         4
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        -53960.8538
    X0        X1        -58681.496199999994
    X1        X1        -76613584.19314
    X0        X2        -55405.1552
    X1        X2        -66276594.3584
    X2        X2        -68332973.0704
QCMATRIX   2
    X0        X0        1
    X2        X2        1
ENDATA
