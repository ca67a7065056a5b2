NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         -2585.552
    MARKER    'MARKER'                 'INTEND'
    X1        1         -1269168.54
    X2        1         -547788.7220000001
    X3        1         -216299.20000000007
    X4        1         -1269158.3199999998
    MARKER    'MARKER'                 'INTORG'
    X5        1         -935854.4
    MARKER    'MARKER'                 'INTEND'
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -121.78
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
 FR BND       X3
 FR BND       X4
 FR BND       X5
QUADOBJ
    X0        X0        57374.7844
    X0        X1        21547551.32
    X1        X1        23089584867.114
    X0        X2        20942751.121200003
    X1        X2        23052059397.524597
    X2        X2        27044681740.803738
    X0        X3        21008592.84
    X1        X3        8102880252
    X2        X3        12117401532.060001
    X3        X3        12151980422
    X0        X4        21547503.444000002
    X1        X4        23089200539.08
    X2        X4        23051675434.144
    X3        X4        8102862248.400001
    X4        X4        23088816220.04
    X0        X5        21540848.68
    X1        X5        8099999804
    X2        X5        8075140271.64
    X3        X5        8100359748
    X4        X5        8099981806.8
    X5        X5        8097480196
ENDATA
