\ Integers, a free variable and a constant
Maximize
 profit: 3 x + 2 y - z + 4
Subject To
 time: x + y <= 4.5
 low: y - z <= 2
 -1 <= x - y <= 2
 cap: max = 6
Bounds
 z free
 z >= -6
 y <= 3
General
 x
End
