NAME          
ROWS
 N  1
 G  2
COLUMNS
    X0        1         0.008544388200000003
    X0        2         -0.443
    X1        1         36014.3963892128
RHS
    RHS       1         -0.09832272445000001
    RHS       2         1.919
BOUNDS
 FR BND       X0
 FR BND       X1
QUADOBJ
    X0        X0        0.0009603261999999999
    X0        X1        764.9997088279999
    X1        X1        22275080506.002865
ENDATA
