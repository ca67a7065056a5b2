/* A program that plans with the engine. Two sites plan at the same time, each in a session of its own: with
 * data that stands in the program's memory, a number that the model asks for, a search that is stopped as
 * soon as it has a solution, and a model with a mistake. */
#include <pthread.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <talmo.h>

static const char* PLAN = "SETS: PRODUCT/ CHAIR TABLE/: PROFIT, HOURS, MAKE; ENDSETS\n"
                          "DATA: PROFIT = @POINTER( 1); HOURS = @POINTER( 2); LABOUR = ?; ENDDATA\n"
                          "MAX = @SUM( PRODUCT: PROFIT * MAKE);\n"
                          "[WORK] @SUM( PRODUCT: HOURS * MAKE) <= LABOUR;\n"
                          "@FOR( PRODUCT: MAKE <= 50);\n"
                          "DATA: @POINTER( 3) = MAKE; @POINTER( 4) = @DUAL( WORK); ENDDATA\n";
/* Halves seven sums at once: a solution is found at once, but to prove the best one takes hours. */
static const char* SEARCH = "SETS: ITEM/ 1..50/: TAKE; PART/ 1..7/: LESS, MORE; ENDSETS\n"
                            "MIN = @SUM( PART: LESS + MORE);\n"
                            "@FOR( PART( I): @SUM( ITEM( J): @MOD( J ^ ( I + 1), 101) * ( TAKE( J) - 0.5))\n"
                            "  + LESS( I) - MORE( I) = 0.25);\n"
                            "@FOR( ITEM: @BIN( TAKE));\n";
static const char* MISTAKE = "MAX = 3 * * X;\n";

/* The engine hands it back with all that it asks. */
struct SITE {
  const char* name;
  int labour;
  double data[4][2]; /* what @POINTER( 1) to @POINTER( 4) mean */
  double profit;
  int found, status, error;
};

int GETCALLINPUT(void* context, char* line, int capacity) {
  struct SITE* site = context;
  if (strcmp(line, "LABOUR ?") != 0) return -1;
  return snprintf(line, capacity, "%d", site->labour);
}
int GETPTRVALS(void* context, int pointer, int count, double* values) {
  struct SITE* site = context;
  if (pointer > 2 || count != 2) return 1;
  memcpy(values, site->data[pointer - 1], sizeof site->data[0]);
  return 0;
}
int PUTPTRVALS(void* context, int pointer, int count, const double* values) {
  struct SITE* site = context;
  if (pointer < 3 || pointer > 4 || count > 2) return 1;
  memcpy(site->data[pointer - 1], values, count * sizeof *values);
  return 0;
}
void NWATSUPC(void* context, int progress[16], double values[16]) {
  struct SITE* site = context;
  site->found = !progress[NOW_ENDED] && values[NOW_BEST] < 1E30;
}
void USERINTERRUPT(void* context, int* flag) {
  *flag = ((struct SITE*)context)->found;
}
void SIGERROR(void* context, int error, const char* text, int length) {
  (void)text, (void)length; /* a program with windows would show it */
  ((struct SITE*)context)->error = error;
}

static int solve(struct WORKSPACE* work, struct ENGINESTATE* state, const char* model, double* objective) {
  const int length = (int)strlen(model), mode = RUN_SOLVE;
  if (LOADMODEL(work, state, model, &length)) SOLVER(work, state, &mode);
  return SOLUTIONSTATUS(state, objective);
}

static void* plan(void* context) {
  struct SITE* site = context;
  const long long words = 8000000; /* of 4 bytes, for the model and its solution */
  const int length = 9;
  double objective;
  struct WORKSPACE work;
  struct ENGINESTATE* state = malloc(SIZEOFTMQTYPE());
  INIT(state);
  SETCONTEXT(state, site);
  if (CREATEWORKSPACE(&work, &words)) {
    INTMEM(&work, state);
    DVRTOUT(state, "/dev/null", &length); /* no reports on the standard output */
    if (solve(&work, state, PLAN, &objective) == QS_OPTIMAL) site->profit = objective;
    site->status = solve(&work, state, SEARCH, &objective);
    solve(&work, state, MISTAKE, &objective);
  }
  ENDSTATE(state); /* closes the file, too */
  DELETEWORKSPACE(&work);
  free(state);
  return NULL;
}

int main(void) {
  struct SITE sites[] = {{"Berlin", 120, {{20, 30}, {1, 2}}, 0, 0, 0, 0},
                         {"Ulm", 80, {{25, 30}, {1, 2}}, 0, 0, 0, 0}};
  pthread_t threads[2];
  for (int i = 0; i < 2; i++) pthread_create(&threads[i], NULL, plan, &sites[i]);
  for (int i = 0; i < 2; i++) {
    const struct SITE* site = &sites[i];
    pthread_join(threads[i], NULL);
    printf("%s: %g with %g chairs and %g tables, %g more for another hour; ", site->name, site->profit,
           site->data[2][0], site->data[2][1], site->data[3][0]);
    printf("search: status %d; mistake: error %d\n", site->status, site->error);
  }
}
