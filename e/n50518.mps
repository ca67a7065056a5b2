NAME          
OBJSENSE
    MAX
ROWS
 N  1
 G  2
 G  3
COLUMNS
    X0        1         -18561639820
    X0        2         0.195
    X0        3         1.167
    X2        1         -1709465400
    X2        2         0.357
    X2        3         -0.953
    X1        1         12547398000
    X1        2         -1.252
    X1        3         1.181
RHS
    RHS       1         -8236205000
    RHS       2         -3.8
    RHS       3         -3.842
BOUNDS
 FR BND       X0
 FR BND       X2
 FR BND       X1
QUADOBJ
    X0        X0        54934502800
    X0        X2        -11652813000
    X2        X2        38546956300
    X0        X1        -13898888000
    X2        X1        9.12e+08
    X1        X1        9982115600
ENDATA
