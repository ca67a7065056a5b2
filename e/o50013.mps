NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         -544.742
    X3        1         1350724.0853999993
    X1        1         118604.50999999992
    X2        1         -3630106.7559999996
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -17233.0859
BOUNDS
 FR BND       X0
 FR BND       X3
 FR BND       X1
 FR BND       X2
QUADOBJ
    X0        X0        29598.2892
    X0        X3        -547149.5496000005
    X3        X3        22167273301.998203
    X0        X1        6555494.9346
    X3        X1        6066802547.53
    X1        X1        14162161023.5401
    X0        X2        7518216.596000001
    X3        X2        6080977439.214001
    X1        X2        10124688576.449999
    X2        X2        14188985432.601799
ENDATA
