NAME          
ROWS
 N  1
 G  2
 E  3
 E  4
COLUMNS
    X2        1         110408800
    X2        4         -0.501
    MARKER    'MARKER'                 'INTORG'
    X3        1         -779190000
    X3        3         -0.035
    X3        4         -1.248
    MARKER    'MARKER'                 'INTEND'
    X0        1         347812000
    X0        2         0.361
    X0        3         1.183
    X0        4         0.935
    MARKER    'MARKER'                 'INTORG'
    X1        1         -831915000
    X1        2         0.287
    X1        3         1.282
    MARKER    'MARKER'                 'INTEND'
    X4        1         106750000
    X4        2         1.38
    X4        3         -0.988
    X4        4         -1.088
RHS
    RHS       1         -428125000
    RHS       2         3.665
    RHS       3         -2.064
    RHS       4         4.452
BOUNDS
 LO BND       X3        -2
 UP BND       X3        8
 FR BND       X1
 LO BND       X4        -2
 UP BND       X4        4
QUADOBJ
    X2        X2        17534002400
    X2        X3        435586400
    X3        X3        1350636320
    X2        X0        17798304000
    X3        X0        -82081200
    X0        X0        18691206800
    X2        X1        -14131967200
    X3        X1        451150960
    X0        X1        -14700006400
    X1        X1        12080410960
    X2        X4        1010784800
    X3        X4        -469907480
    X0        X4        1706526800
    X1        X4        -1057453240
    X4        X4        1256756820
ENDATA
