// Which of the two languages the model text is written in: the modelling language or plain LP syntax.
#pragma once

struct ENGINESTATE;

void SETSYNTAXMODE(ENGINESTATE& state, bool lpsyntax);
