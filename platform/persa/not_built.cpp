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
int QSsetNumStages(int, int) {
  return ERR_NOTBUILT;
}
int QSloadVariableStages(int, const int*) {
  return ERR_NOTBUILT;
}
int QSloadConstraintStages(int, const int*) {
  return ERR_NOTBUILT;
}
int QSgetVariableStages(int, int*) {
  return ERR_NOTBUILT;
}
int QSgetConstraintStages(int, int*) {
  return ERR_NOTBUILT;
}
int QSloadStocParData(int, const int*, const double*) {
  return ERR_NOTBUILT;
}
int QSgetStocParData(int, int*, double*) {
  return ERR_NOTBUILT;
}
int QSaddDiscreteBlocks(int, int, int, const double*, const int*, const int*, const int*, const int*,
                        const double*, int) {
  return ERR_NOTBUILT;
}
int QSaddParamDistIndep(int, int, int, int, int, int, const double*, int) {
  return ERR_NOTBUILT;
}
int QSloadCorrelationMatrix(int, int, int, int, const int*, const int*, const double*) {
  return ERR_NOTBUILT;
}
int QSgetCorrelationMatrix(int, int, int, int*, int*, int*, double*) {
  return ERR_NOTBUILT;
}
int QSaddChanceConstraint(int, int, int, const int*, double, double) {
  return ERR_NOTBUILT;
}
int QSgetChanceConstraint(int, int, int*, int*, int*, double*, double*) {
  return ERR_NOTBUILT;
}
int QSloadSampleSizes(int, const int*) {
  return ERR_NOTBUILT;
}
int QSgetStocInfo(int, int, int, void*) {
  return ERR_NOTBUILT;
}
int QSgetStocCCPInfo(int, int, int, int, void*) {
  return ERR_NOTBUILT;
}
int QSgetStocParOutcomes(int, int, double*, double*) {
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
