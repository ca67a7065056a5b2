// What the solver library calls back while it loads, generates and solves. Every callback gets the state as
// its user data; all but the log writer answer not 0 to stop the work.
#pragma once

int PROGRESSCALLBACK(int model, int location, void* state);
int LOADPROGRESSCALLBACK(int model, int location, void* state);
int INTERRUPTCALLBACK(int model, int location, void* state); // for solves beside the main one
int STOPCALLBACK(int model, int location, void* state);      // for other threads: reads the stop flag alone
int SOLVERLOGLINE(int model, const char* line, void* state);
