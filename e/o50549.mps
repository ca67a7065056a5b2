NAME          
OBJSENSE
    MAX
ROWS
 N  1
 L  2
COLUMNS
    X0        1         -704820000
    MARKER    'MARKER'                 'INTORG'
    X1        1         7586400
    X2        1         -6347695400
    X3        1         -1996997540
    MARKER    'MARKER'                 'INTEND'
    X4        1         -38620633200
RHS
    RHS       1         30356018093
    RHS       2         45
BOUNDS
 PL BND       X1
 FR BND       X2
 FR BND       X3
 LO BND       X4        -7
 UP BND       X4        8
QUADOBJ
    X0        X0        -779186000
    X0        X1        679109600
    X1        X1        -676037760
    X0        X2        753847600
    X1        X2        -841404160
    X2        X2        -10275853520
    X0        X3        267021600
    X1        X3        -323253600
    X2        X3        38721180
    X3        X3        -354401042
    X0        X4        1891136000
    X1        X4        -2149810400
    X2        X4        -34625719600
    X3        X4        -572188840
    X4        X4        -195855714800
QCMATRIX   2
    X0        X0        1
    X4        X4        1
ENDATA
