* Variables that are not here, as the model fixes their values: 2
NAME          
ROWS
 N  1
 L  3
COLUMNS
    X1        1         -282806708276.7722
    X1        3         -0.475
RHS
    RHS       1         -2821386047471.1343
    RHS       3         -28.464264445548356
BOUNDS
 UP BND       X1        5
QUADOBJ
    X1        X1        29165265104.1369
ENDATA
