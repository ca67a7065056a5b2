NAME          
ROWS
 N  1
 L  2
COLUMNS
    X2        1         4908.980800000001
    X2        2         -0.544
    MARKER    'MARKER'                 'INTORG'
    X3        1         53298.67066
    X3        2         0.863
    X0        1         -769.7017999999999
    X1        1         595.5739999999998
    X1        2         -0.946
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -10572.595130000002
    RHS       2         3.901
BOUNDS
 FR BND       X2
 FR BND       X3
 FR BND       X0
 FR BND       X1
QUADOBJ
    X2        X2        396577.25824
    X2        X3        232447.34992
    X3        X3        381131.92722
    X2        X0        91762.87756
    X3        X0        104145.08028000001
    X0        X0        46414.43174
    X2        X1        -5296.9828
    X3        X1        -6560.5204
    X0        X1        -552.4942000000001
    X1        X1        45485.70019999999
ENDATA
