// The warning about coefficients of a row that differ too much in size to be solved reliably.
#pragma once

struct ENGINESTATE;

// Warns when the largest is more than SCALEW times the smallest; SCALEW 0 never does.
void CHECKSCALING(ENGINESTATE& state);
