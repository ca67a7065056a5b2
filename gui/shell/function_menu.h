// The menu of the modelling language's functions, in groups; the one that is picked goes to the caret.
#pragma once

class QMenu;

void fillFunctionMenu(QMenu& menu);
