NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         2324.692000000001
    X0        3         0.3
    MARKER    'MARKER'                 'INTEND'
    X3        1         -936123.6400000001
    X3        2         -0.08
    MARKER    'MARKER'                 'INTORG'
    X2        1         37981.212
    X2        2         1.017
    X1        1         100549.678
    X1        2         -0.371
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -12743.847000000003
    RHS       2         4.742
    RHS       3         -4.068
BOUNDS
 PL BND       X0
 PL BND       X2
 PL BND       X1
QUADOBJ
    X0        X0        24570.4024
    X0        X3        283160.736
    X3        X3        82433407.90224
    X0        X2        432962.8384
    X3        X2        16281567.6
    X2        X2        30382049.877199996
    X0        X1        474037.7308
    X3        X1        17199265.81
    X2        X1        13623200.1108
    X1        X1        22720667.54
ENDATA
