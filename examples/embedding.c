/* A program that embeds the engine: it hands over a model text, solves it and reads a value back. */
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <talmo.h>

/* What the engine asks of the program around it. This one types no commands, never interrupts, shows no
 * progress and has no memory that models name with @POINTER. Messages go to standard output anyway. */
int GETCALLINPUT(void* context, char* line, int capacity) {
  return -1;
}
void SIGERROR(void* context, int error, const char* text, int length) {}
void SIGBOXF(const char* text, int length) {
  printf("%.*s\n", length, text);
}
void USERINTERRUPT(void* context, int* flag) {
  *flag = 0;
}
void WINDOZ(void) {}
void STATUPD(void* context, int item, int value) {}
void NWATSUPC(void* context, int progress[16], double values[16]) {}
int GETPTRVALS(void* context, int pointer, int count, double* values) {
  return 1;
}
int PUTPTRVALS(void* context, int pointer, int count, const double* values) {
  return 1;
}
int GETPTRNAMES(void* context, int pointer, int capacity, int width, char* names, int* count) {
  return 1;
}
int PUTPTRSET(void* context, int pointer, int count, int width, const char* names) {
  return 1;
}

int main(void) {
  const char* model = "MAX = 20 * X + 30 * Y;\nX <= 50;\nX + 2 * Y <= 120;\n";
  const int length = (int)strlen(model), quiet = 2, solve = 0, one = 1;
  const double none = 0;
  const long long words = 8000000; /* of 4 bytes, for the model and its solution */
  struct WORKSPACE work;
  struct ENGINESTATE* state = malloc(SIZEOFTMQTYPE());
  INIT(state);
  if (!CREATEWORKSPACE(&work, &words)) return 1;
  INTMEM(&work, state);
  SETOPTIONBYNAME(state, "TERSEO", &quiet, &none); /* nothing but errors is printed */

  double objective, value, redcost;
  int variable;
  if (LOADMODEL(&work, state, model, &length) && SOLVER(&work, state, &solve) &&
      SOLUTIONSTATUS(state, &objective) == 1 && FINDNAMEINDEX(&work, state, "Y", &one, &variable) == 5) {
    GETVARBOUNDS(&work, state, &variable, &value, &redcost);
    printf("Objective %g with Y = %g\n", objective, value);
  }
  ENDSTATE(state);
  DELETEWORKSPACE(&work);
  free(state);
}
