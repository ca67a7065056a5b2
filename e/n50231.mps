NAME          
ROWS
 N  1
 G  2
 G  3
COLUMNS
    MARKER    'MARKER'                 'INTORG'
    X0        1         17863789380
    X0        2         0.866
    X0        3         0.976
    X1        1         478930110
    X1        2         -0.767
    X1        3         -0.12
    MARKER    'MARKER'                 'INTEND'
RHS
    RHS       1         -1178663480
    RHS       2         -3.271
    RHS       3         -0.691
BOUNDS
 LO BND       X0        -6
 UP BND       X0        2
 LO BND       X1        -4
 UP BND       X1        3
QUADOBJ
    X0        X0        318065874500
    X0        X1        -1078216000
    X1        X1        6830620000
ENDATA
