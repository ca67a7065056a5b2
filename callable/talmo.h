/* The engine for programs that embed it, in C, C++ or any language that calls C. What the engine asks of the
 * program comes first, then what the program calls. Numbers that the program hands over stand behind
 * pointers, a text is followed by its length. But for `work` and `state`, a pointer may be null: for a 0, an
 * empty text, or a result that is not wanted. talmo_numbers.h has the names of all that stands for something.
 */
#pragma once

#include "talmo_numbers.h"

struct ENGINESTATE;

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default) /* or the engine would not find the functions that a program defines */

/* What the engine asks of the program. The library has a plain function for each, so that a program defines
 * only those that it needs, under the same names. `context` tells sessions apart: it is what the program gave
 * to SETCONTEXT, TALMO or COMMND. They may read that session's values; while it works, it takes no other
 * work, and ENDSTATE and DELETEWORKSPACE do nothing. An exception that leaves one ends the work with a
 * message. */

/* Stores a line without its end and answers its length, -1: there is none. Before the call `line` holds what
 * is asked for, with a NUL, and nobody has seen it yet: ": " a command, "? " a line of a model, else a
 * question. When the line is longer than `capacity`, the answer is its length alone, and the engine asks for
 * it again, with room enough. Plain: -1. */
int GETCALLINPUT(void* context, char* line, int capacity);
/* A message, as it was printed. 0 is a number, too: there was not enough memory. */
void SIGERROR(void* context, int error, const char* text, int length);
/* An information. Plain: prints it. */
void SIGBOXF(void* context, const char* text, int length);
/* Stores 1 to stop the work in hand. */
void USERINTERRUPT(void* context, int* flag);
/* Time for the program's own events. */
void WINDOZ(void* context);
/* The size of the model while it is read (STATUS_...), and how far its solve has come (NOW_...). */
void STATUPD(void* context, int item, int value);
void NWATSUPC(void* context, int progress[16], double values[16]);
/* Memory that a model names with @POINTER( pointer). 0: done; plain: 1, refused. Names stand `width`
 * characters apart, padded with blanks; `count` is how many there are, even if they are more than `capacity`.
 */
int GETPTRVALS(void* context, int pointer, int count, double* values);
int PUTPTRVALS(void* context, int pointer, int count, const double* values);
int GETPTRNAMES(void* context, int pointer, int capacity, int width, char* names, int* count);
int PUTPTRSET(void* context, int pointer, int count, int width, const char* names);
/* For languages whose functions have no names that a library could find: `function` takes the place of the
 * plain one called `name`, in all sessions. 0: done, 1: there is none of that name. */
int SETCALLBACK(const char* name, void (*function)(void));

/* A session: INIT constructs the state in SIZEOFTMQTYPE() bytes of the program's, TALMO runs commands until
 * QUIT (0: not enough memory), ENDSTATE gives back what the state holds and closes its files; once more,
 * before the program frees those bytes, it does nothing. Sessions may run in several threads, each in one at
 * a time. */
int SIZEOFTMQTYPE(void);
void INIT(struct ENGINESTATE* state);
void SETCONTEXT(struct ENGINESTATE* state, void* context);
int TALMO(struct ENGINESTATE* state, void* context);
void ENDSTATE(struct ENGINESTATE* state);

/* The same in steps, with a work area of the program's own; it holds at least 64,000 words. 0: not enough
 * memory. */
int CREATEWORKSPACE(struct WORKSPACE* work, const long long* words);
void DELETEWORKSPACE(struct WORKSPACE* work); /* its state then waits for INTMEM or ENDSTATE */
void INTMEM(struct WORKSPACE* work, struct ENGINESTATE* state);
void COMMND(struct WORKSPACE* work, struct ENGINESTATE* state, void* context);
/* Another text than the one held takes its place, and the old model's status, values and names are gone. 0:
 * not enough memory; there is no model then. */
int LOADMODEL(struct WORKSPACE* work, struct ENGINESTATE* state, const char* text, const int* length);
/* Makes a file of another program the model text: kind 1 MPS, 2 MPI, 3 LP format. 0: done. */
int LOADMPFILE(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
               const int* kind);
/* The model text, each line with CR and LF, and a NUL at its end; GETMODELSIZE tells the room that it needs.
 */
long long GETMODELSIZE(struct WORKSPACE* work, struct ENGINESTATE* state);
void GETMODEL(struct WORKSPACE* work, struct ENGINESTATE* state, char* text);
/* Does what the mode (RUN_...) says. 1: the model could be generated, 0: it could not, and SIGERROR has heard
 * why. */
int SOLVER(struct WORKSPACE* work, struct ENGINESTATE* state, const int* mode);

/* The solution: QS_..., and the objective, 0 while there is no solution. */
int SOLUTIONSTATUS(const struct ENGINESTATE* state, double* objective);
/* With the option KBESTS there may be several answers. GETMULTIMIPOBJVALS stores at most `capacity` of their
 * objectives, the best first, and tells how many there are; RESTOREMULTISOL makes one of them, from 1, the
 * solution that all functions read. 0: done, 1: not enough memory, 2: there is no such answer. */
int GETMULTIMIPOBJVALS(const struct ENGINESTATE* state, const int* capacity, double* objectives);
int RESTOREMULTISOL(struct WORKSPACE* work, struct ENGINESTATE* state, const int* answer);
/* The kind of a name (NAME_...), in small or capital letters, and its number among the names of that kind. Of
 * a scalar variable it is the variable's number, too. */
int FINDNAMEINDEX(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
                  int* number);
/* The numbers that the next functions take: of a scalar variable, an attribute's elements or a constraint's
 * rows. Stores at most `capacity` of them and answers how many there are. */
int GETNUMBERS(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
               const int* capacity, int* numbers);
/* Names go into `text`, whose room `length` holds before the call and the name's length after it: 0 for a
 * number that does not exist. */
void VARNAME(struct WORKSPACE* work, struct ENGINESTATE* state, const int* variable, char* text, int* length);
void ROWNAME(struct WORKSPACE* work, struct ENGINESTATE* state, const int* row, char* text, int* length);
/* Values as they are, however small; 0 for a number that the solution does not have. A variable without a
 * value has NaN, here and in GETATTRVALUES: a solve has found no solution, or nothing has given it one. */
void GETVARBOUNDS(struct WORKSPACE* work, struct ENGINESTATE* state, const int* variable, double* value,
                  double* redcost);
void GETVARVALUE(struct WORKSPACE* work, struct ENGINESTATE* state, const int* row, double* slack,
                 double* dual);

/* All rows of a constraint, or all elements of an attribute. The first function of each kind answers their
 * count (0: there is no such name) and the number that the others take. `flags` 1 leaves out what is 0:
 * slacks of rows, values of elements (up to the option CUTOFF). Names follow each other, each with a NUL;
 * `capacity` holds the room before the call and the room that all need after it. Answers 0: done, 1: no such
 * number, 2: the room is too small. */
int GETROWLENGTH(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
                 int* number);
int GETROWNAMES(struct WORKSPACE* work, struct ENGINESTATE* state, const int* number, char* names,
                int* capacity, const int* flags, int* count);
int GETROWVALUES(struct WORKSPACE* work, struct ENGINESTATE* state, const int* number, const int* flags,
                 int* count, double* slacks);
int GETATTRLENGTH(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
                  int* number);
int GETATTRNAMES(struct WORKSPACE* work, struct ENGINESTATE* state, const int* number, char* names,
                 int* capacity, const int* flags, int* count);
int GETATTRVALUES(struct WORKSPACE* work, struct ENGINESTATE* state, const int* number, const int* flags,
                  int* count, double* values);

/* The sets and attributes of a model by their numbers, from 1 until a name has the length 0. The names of a
 * set's members follow each other as those of rows do; 0: done, 1: no such set, 2: the room is too small. */
void GETSETNAME(struct WORKSPACE* work, struct ENGINESTATE* state, const int* set, char* text, int* length);
int GETSETLENGTH(struct WORKSPACE* work, struct ENGINESTATE* state, const int* set);
int GETSETMEMBERS(struct WORKSPACE* work, struct ENGINESTATE* state, const int* set, char* names,
                  int* capacity);
void GTATTR(struct WORKSPACE* work, struct ENGINESTATE* state, const int* attribute, char* text, int* length);
/* The number of the set that an attribute belongs to; 0: there is no such attribute. */
int GETATTRSET(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length);
/* The values of a scalar variable or an attribute. 0: done, 1: no such variable, 2: no solution. */
int GETVARPRIMAL(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
                 double* values);

/* The outline of the generated model: entries from 1, each with its kind (VIEW_...) and its level in the
 * tree, -1 for both when there is no such entry. GETOBJVWCOUNT draws it up and answers how many there are. */
int GETOBJVWCOUNT(struct WORKSPACE* work, struct ENGINESTATE* state);
void GETOBJVWOBJ(const struct ENGINESTATE* state, const int* entry, int* kind, int* level, char* text,
                 int* length);

/* Single values of the state by their codes (LINK_...): options, and counts of the model. direction 1 stores
 * `real` or `whole`, 0 reads it. 0: done, 1: there is no such code, or it can't be stored. */
int LINKTOTALM(struct WORKSPACE* work, struct ENGINESTATE* state, const int* direction, const int* code,
               double* real, int* whole);

double CLOCKGETRUNTIME(const struct ENGINESTATE* state);

/* Options, by their six letters and a NUL, with a whole or a real value as the option has it; 0: set. Output
 * into a file until RVRTOUT or ENDSTATE; 0: done. */
int SETOPTIONBYNAME(struct ENGINESTATE* state, const char* name, const int* whole, const double* real);
int DVRTOUT(struct ENGINESTATE* state, const char* name, const int* length);
void RVRTOUT(struct ENGINESTATE* state);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif
