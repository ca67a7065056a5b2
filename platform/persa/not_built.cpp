// Functions of persa9.h that are still to be built. Each answers ERR_NOTBUILT; remove it here when it gets a
// body.
#include "platform/persa/persa9.h"

using namespace persa;

int QSsolveSP(int, int*) {
  return ERR_NOTBUILT;
}
int QSwriteSMPSFile(int, const char*, const char*, const char*, int) {
  return ERR_NOTBUILT;
}
int QSwriteSMPIFile(int, const char*, const char*, const char*) {
  return ERR_NOTBUILT;
}
int QSgetDeteqModel(int, int, int* error) {
  if (error) *error = ERR_NOTBUILT;
  return 0;
}
int QSgetDeteqModelPtr(int, int, int* error) {
  if (error) *error = ERR_NOTBUILT;
  return 0;
}
int QSgetScenarioModel(int, int, int* error) {
  if (error) *error = ERR_NOTBUILT;
  return 0;
}
int QSgetStocCCPInfo(int, int, int, int, void*) {
  return ERR_NOTBUILT;
}
int QSgetScenarioPrimalSolution(int, int, double*, double*) {
  return ERR_NOTBUILT;
}
int QSgetScenarioDualSolution(int, int, double*) {
  return ERR_NOTBUILT;
}
int QSgetScenarioReducedCost(int, int, double*) {
  return ERR_NOTBUILT;
}
int QSwriteScenarioSolutionFile(int, int, const char*) {
  return ERR_NOTBUILT;
}
