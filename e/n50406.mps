NAME          
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -0.007703999999999999
    X1        1         -2942.99945064
RHS
    RHS       1         -2.8011469099999995
    RHS       2         22
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        4.000204
    X0        X1        -179.9999664
    X1        X1        4049998488.000141
QCMATRIX   2
    X0        X0        1
    X1        X1        1
ENDATA
