\ Written by another program.
minimize
 cost: 3 bread + 5 milk + 9 cheese
subject to
 energy: 2 bread + 3 milk + 8 cheese >= 24
 calcium: 1 milk + 4 cheese >= 7
bounds
 bread <= 8
 cheese <= 1.5
end
