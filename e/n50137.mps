* Variables that are not here, as the model fixes their values: 1
NAME          
ROWS
 N  1
 L  2
 L  3
COLUMNS
    X0        1         913430.1594469388
    X0        2         -1.116
    X0        3         1.288
RHS
    RHS       1         -5010685.00155938
    RHS       2         -9.067938775510203
    RHS       3         0.5790102040816323
BOUNDS
QUADOBJ
    X0        X0        253640.63306000005
ENDATA
