NAME          
OBJSENSE
    MAX
ROWS
 N  1
 E  <Dummy_Constraint>
COLUMNS
    X1        1         -408905320
    X0        1         -806855000
    <Dummy_Variable> <Dummy_Constraint> 1
RHS
    RHS       1         264924996
BOUNDS
QUADOBJ
    X1        X1        -6313694100
    X1        X0        -8499895800
    X0        X0        -11573456400
ENDATA
