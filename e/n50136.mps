NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         2345693000
    MARKER    'MARKER'                 'INTEND'
    X3        1         7188944000
    X4        1         -6850976000
    X5        1         -2874580000
    X1        1         -230809000
    X2        1         -763466000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -75878075800
BOUNDS
 FR BND       X0
 FR BND       X3
 FR BND       X4
 FR BND       X5
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        93264417902
    X0        X3        60516705600
    X3        X3        97429959200
    X0        X4        -3300558000
    X3        X4        -4976840000
    X4        X4        595980000
    X0        X5        -3142284000
    X3        X5        -550876000
    X4        X5        65300000
    X5        X5        18910116200
    X0        X1        321993100
    X3        X1        5894554400
    X4        X1        -1022760000
    X5        X1        2143748000
    X1        X1        10186973700
    X0        X2        16403073600
    X3        X2        3251060000
    X4        X2        -95160000
    X5        X2        1045994000
    X1        X2        -1714870000
    X2        X2        7822332200
ENDATA
