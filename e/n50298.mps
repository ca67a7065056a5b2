NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
 G  4
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X1        1         0.0067917896
    X1        3         0.349
    X1        4         -0.095
    X2        1         0.0178994748
    X2        2         -1.267
    X2        3         -0.111
    X2        4         0.578
    X3        1         0.00022068
    X3        2         1.017
    X0        1         -0.00018404
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -0.008426442
    RHS       2         -1.062
    RHS       3         1.481
    RHS       4         -4.944
BOUNDS
 BV BND       X1
 FR BND       X2
 FR BND       X3
 LO BND       X0        -9
 UP BND       X0        2
QUADOBJ
    X1        X1        0.008971218
    X1        X2        0.0024361524000000015
    X2        X2        0.08025814020000001
    X1        X3        0.0010907800000000002
    X2        X3        -0.0029815399999999987
    X3        X3        0.00026799999999999995
    X1        X0        -0.0100467436
    X2        X0        -1.8404000000000002e-05
    X3        X0        -0.0012882800000000002
    X0        X0        0.0169353608
ENDATA
