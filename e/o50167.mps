NAME          
ROWS
 N  1
 G  2
 L  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         4596.737800000001
    X0        2         0.367
    X0        3         0.662
    MARKER    'MARKER'                 'INTEND'
    X1        1         -10140
    X1        2         1.02
    X3        1         -10055
    X3        3         1.165
    X4        1         -10134.5
    MARKER    'MARKER'                 'INTORG'
    X2        1         124406.21000000002
    X2        2         1.37
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -267.39300000000003
    RHS       2         0.575
    RHS       3         -1.699
BOUNDS
 LO BND       X0        -2
 UP BND       X0        1
 FR BND       X4
 FR BND       X2
QUADOBJ
    X0        X0        98155.22753999999
    X0        X1        392336.88
    X1        X1        4112784
    X0        X3        389048.06
    X1        X3        4078308
    X3        X3        4044121
    X0        X4        392124.074
    X1        X4        4110553.2
    X3        X4        4076095.9000000004
    X4        X4        4108323.6100000003
    X0        X2        1357826.333
    X2        X2        30359611.85
ENDATA
