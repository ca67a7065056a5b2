NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X3        1         221.12905233000004
    X0        1         0.001232274
    X1        1         287.78910059000003
    X2        1         280.11617405
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -0.008561684449999999
BOUNDS
 FR BND       X3
 FR BND       X0
 FR BND       X1
 FR BND       X2
QUADOBJ
    X3        X3        36723618.58429488
    X3        X0        334.83563403999995
    X0        X0        0.0109062488
    X3        X1        12241232.320065
    X0        X1        302.51621832
    X1        X1        12241244.440107001
    X3        X2        20401924.89656224
    X0        X2        302.5308113148
    X1        X2        12241665.530666221
    X2        X2        20401809.450967073
ENDATA
