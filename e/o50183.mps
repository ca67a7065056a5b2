NAME          
ROWS
 N  1
 E  2
 E  3
 G  4
COLUMNS
    X0        1         2525.3726000000006
    X0        2         -0.627
    X0        3         -1.033
    X0        4         0.802
    MARKER    'MARKER'                 'INTORG'
    X1        1         28170918.201
    MARKER    'MARKER'                 'INTEND'
    X2        1         -804640.271
    X2        2         -0.19
    X2        3         1.365
    X2        4         -1.476
RHS
    RHS       1         -20578.011740000005
    RHS       2         -2.595
    RHS       3         0.857
    RHS       4         -1.924
BOUNDS
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        9356.572099999998
    X0        X1        -4323871.188
    X1        X1        44144400946.702
    X0        X2        -4891921.4048999995
    X1        X2        10131601572.419
    X2        X2        12163129704.668999
ENDATA
