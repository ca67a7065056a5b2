NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X2        1         19987180
    X5        1         66042800
    X0        1         68600000
    X1        1         -221203600
    X3        1         -66518360
    X4        1         -213808000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -137888000
BOUNDS
 FR BND       X2
 FR BND       X5
 FR BND       X0
 FR BND       X1
 FR BND       X3
 FR BND       X4
QUADOBJ
    X2        X2        100000007.4
    X2        X5        -65140
    X5        X5        306714004
    X5        X0        -27440000
    X0        X0        24010000
    X5        X1        88480000
    X0        X1        -77420000
    X1        X1        249640000
    X2        X3        -1033400000
    X5        X3        -55793320
    X0        X3        4.9e+07
    X1        X3        -1.58e+08
    X3        X3        10779155600
    X2        X4        -8.9e+07
    X5        X4        78417800
    X0        X4        -68600000
    X1        X4        221200000
    X3        X4        779726000
    X4        X4        275210000
ENDATA
