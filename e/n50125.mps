NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -34426.179800000005
    X2        1         -70071.84280000001
    X0        1         -30925.783199999998
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -177958.67557
BOUNDS
 FR BND       X2
QUADOBJ
    X1        X1        47210.66713999999
    X1        X2        45105.98564
    X2        X2        89937.48664
    X1        X0        19090.661099999998
    X2        X0        39964.188599999994
    X0        X0        26251.414900000003
ENDATA
