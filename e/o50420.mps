NAME          
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X0        1         3932.4460000000004
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         -1813.5812500000002
BOUNDS
QUADOBJ
    X0        X0        97232.71239999999
ENDATA
