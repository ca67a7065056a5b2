/* The engine for programs that embed it, in C or in any language that calls C. What the program supplies
 * comes first, then what it calls. Numbers that the program hands over stand behind pointers, a text is
 * followed by its length; a program in C++ may use the engine's own headers instead. */
#pragma once

struct ENGINESTATE;
struct WORKSPACE;

#ifdef __cplusplus
extern "C" {
#else
struct WORKSPACE {
  int* words;
  long long size;
  int file;
};
#endif

/* Supplied by the program. `context` is what it gave to TALMO or COMMND. */

/* Stores the next input line without its end, at most `capacity` characters; answers its length, -1: there is
 * none any more. */
int GETCALLINPUT(void* context, char* line, int capacity);
void SIGERROR(void* context, int error, const char* text, int length); /* a message, as it was written */
void SIGBOXF(const char* text, int length);                            /* an information */
void USERINTERRUPT(void* context, int* flag);                          /* 1: stop the work in hand */
void WINDOZ(void);                                                     /* time for the program's own events */
void STATUPD(void* context, int item, int value);                      /* progress */
void NWATSUPC(void* context, int progress[16], double values[16]);     /* progress of the solver */
/* Memory that a model names with @POINTER( pointer). 0: done. Names stand `width` characters apart, padded
 * with blanks; `count` is how many there are, even if they are more than `capacity`. */
int GETPTRVALS(void* context, int pointer, int count, double* values);
int PUTPTRVALS(void* context, int pointer, int count, const double* values);
int GETPTRNAMES(void* context, int pointer, int capacity, int width, char* names, int* count);
int PUTPTRSET(void* context, int pointer, int count, int width, const char* names);

/* A session: INIT constructs the state in SIZEOFTMQTYPE() bytes of the program's, TALMO runs commands until
 * QUIT (0: not enough memory), ENDSTATE gives back what the state holds. */
int SIZEOFTMQTYPE(void);
void INIT(struct ENGINESTATE* state);
int TALMO(struct ENGINESTATE* state, void* context);
void ENDSTATE(struct ENGINESTATE* state);

/* The same in steps, with a work area of the program's own. */
int CREATEWORKSPACE(struct WORKSPACE* work, const long long* words);
void DELETEWORKSPACE(struct WORKSPACE* work);
void INTMEM(struct WORKSPACE* work, struct ENGINESTATE* state);
void COMMND(struct WORKSPACE* work, struct ENGINESTATE* state, void* context);
/* 0: not enough memory; there is no model then. */
int LOADMODEL(struct WORKSPACE* work, struct ENGINESTATE* state, const char* text, const int* length);
/* Makes a file of another program the model text: kind 1 MPS, 2 MPI, 3 LP format. 0: done. */
int LOADMPFILE(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
               const int* kind);
/* The model text, each line with CR and LF, and a NUL at its end; GETMODELSIZE tells the room that it needs.
 */
long long GETMODELSIZE(struct WORKSPACE* work, struct ENGINESTATE* state);
void GETMODEL(struct WORKSPACE* work, struct ENGINESTATE* state, char* text);
/* mode 0 solves; 1: the model could be generated. */
int SOLVER(struct WORKSPACE* work, struct ENGINESTATE* state, const int* mode);

/* The solution. SOLUTIONSTATUS answers 12 while there is none. */
int SOLUTIONSTATUS(const struct ENGINESTATE* state, double* objective);
/* The kind of a name (5: a scalar variable, 4: an attribute, 2: a constraint, 1: a set, 0: unknown) and its
 * number among the names of that kind. Of a scalar variable it is the variable's number, too. */
int FINDNAMEINDEX(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
                  int* number);
/* The numbers that the next functions take: of a scalar variable, an attribute's elements or a constraint's
 * rows. Stores at most `capacity` of them and answers how many there are. */
int GETNUMBERS(struct WORKSPACE* work, struct ENGINESTATE* state, const char* name, const int* length,
               const int* capacity, int* numbers);
/* Names go into `text`, whose room `length` holds before the call and the name's length after it. */
void VARNAME(struct WORKSPACE* work, struct ENGINESTATE* state, const int* variable, char* text, int* length);
void ROWNAME(struct WORKSPACE* work, struct ENGINESTATE* state, const int* row, char* text, int* length);
/* Values are 0 for a number that the solution does not have. */
void GETVARBOUNDS(struct WORKSPACE* work, struct ENGINESTATE* state, const int* variable, double* value,
                  double* redcost);
void GETVARVALUE(struct WORKSPACE* work, struct ENGINESTATE* state, const int* row, double* slack,
                 double* dual);

/* All rows of a constraint, or all elements of an attribute. The first function of each kind answers their
 * count (0: there is no such name) and the number that the others take. `flags` 1 leaves out what is 0:
 * slacks of rows, values of elements. Names follow each other, each with a NUL; `capacity` holds the room
 * before the call and the room that all need after it. Answers 0: done, 1: no such number, 2: the room is too
 * small. */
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

/* The outline of the generated model: entries from 1, each with its kind and its level in the tree, -1 for
 * both when there is no such entry. GETOBJVWCOUNT draws it up and answers how many there are. */
int GETOBJVWCOUNT(struct WORKSPACE* work, struct ENGINESTATE* state);
void GETOBJVWOBJ(const struct ENGINESTATE* state, const int* entry, int* kind, int* level, char* text,
                 int* length);

/* Single values of the state by their codes: options, and read only the counts of the model. direction 1
 * stores `real` or `whole`, 0 reads it; -1 in both: unknown code. */
int LINKTOTALM(struct WORKSPACE* work, struct ENGINESTATE* state, const int* direction, const int* code,
               double* real, int* whole);

double CLOCKGETRUNTIME(const struct ENGINESTATE* state);

/* Options, by their six letters; 0: set. Output into a file until RVRTOUT; 0: done. */
int SETOPTIONBYNAME(struct ENGINESTATE* state, const char* name, const int* whole, const double* real);
int DVRTOUT(struct ENGINESTATE* state, const char* name, const int* length);
void RVRTOUT(struct ENGINESTATE* state);

#ifdef __cplusplus
}
#endif
