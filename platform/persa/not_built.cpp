// Functions of persa9.h that are still to be built. Each answers ERR_NOTBUILT; remove it here when it gets a
// body.
#include "platform/persa/persa9.h"

using namespace persa;

int QScreateEnvProdCode(int, int* error) {
  if (error) *error = ERR_NOTBUILT;
  return 0;
}
int QSdeleteEnv(int*) {
  return ERR_NOTBUILT;
}
int QScreateModel(int, int* error) {
  if (error) *error = ERR_NOTBUILT;
  return 0;
}
int QScopyModel(int, int* error) {
  if (error) *error = ERR_NOTBUILT;
  return 0;
}
int QSdeleteModel(int*) {
  return ERR_NOTBUILT;
}
int QSgetVersionInfo(char*, char*) {
  return ERR_NOTBUILT;
}
int QSgetErrorMessage(int, int, char*) {
  return ERR_NOTBUILT;
}
int QSsetEnvIntParameter(int, int, int) {
  return ERR_NOTBUILT;
}
int QSsetEnvDouParameter(int, int, double) {
  return ERR_NOTBUILT;
}
int QSsetModelIntParameter(int, int, int) {
  return ERR_NOTBUILT;
}
int QSsetModelDouParameter(int, int, double) {
  return ERR_NOTBUILT;
}
int QSsetModelStocIntParameter(int, int, int) {
  return ERR_NOTBUILT;
}
int QSsetModelStocDouParameter(int, int, double) {
  return ERR_NOTBUILT;
}
int QSgetModelIntParameter(int, int, int*) {
  return ERR_NOTBUILT;
}
int QSreadModelParameter(int, const char*) {
  return ERR_NOTBUILT;
}
int QSwriteModelParameter(int, const char*) {
  return ERR_NOTBUILT;
}
int QSsetCallback(int, QScallback, void*) {
  return ERR_NOTBUILT;
}
int QSsetMIPCallback(int, QSnewSolution, void*) {
  return ERR_NOTBUILT;
}
int QSsetGOPCallback(int, QSnewSolution, void*) {
  return ERR_NOTBUILT;
}
int QSsetModelLogfunc(int, QSlog, void*) {
  return ERR_NOTBUILT;
}
int QSsetUsercalc(int, QSusercalc, void*) {
  return ERR_NOTBUILT;
}
int QSgetQuickbackInfo(int, int, int, void*) {
  return ERR_NOTBUILT;
}
int QSgetCallbackInfo(int, int, int, void*) {
  return ERR_NOTBUILT;
}
int QSloadNLPCode(int, int, int, int, int, const int*, const char*, const char*, const int*, int, const int*,
                  const double*, const double*, const int*, const int*, const int*, const int*, const double*,
                  const double*) {
  return ERR_NOTBUILT;
}
int QSloadLPInstRowWise(int, int, int, int, const char*, const int*, const double*, const double*,
                        const double*) {
  return ERR_NOTBUILT;
}
int QSaddLRWNumbers(int, int, const double*, const int*) {
  return ERR_NOTBUILT;
}
int QSaddLRWobjective(int, int, int, const int*, int*) {
  return ERR_NOTBUILT;
}
int QSaddLRWconstraint(int, char, int, const int*, int*) {
  return ERR_NOTBUILT;
}
int QSbuildLRWModel(int) {
  return ERR_NOTBUILT;
}
int QSloadNameData(int, const char*, const char*, const char*, const char*, const char*, char* const*,
                   char* const*, char* const*) {
  return ERR_NOTBUILT;
}
int QSloadVarStartPoint(int, const double*) {
  return ERR_NOTBUILT;
}
int QSloadMIPVarStartPoint(int, const double*) {
  return ERR_NOTBUILT;
}
int QSloadVarStartPointPartial(int, int, const int*, const double*) {
  return ERR_NOTBUILT;
}
int QSloadMIPVarStartPointPartial(int, int, const int*, const double*) {
  return ERR_NOTBUILT;
}
int QSloadVarPriorities(int, const int*) {
  return ERR_NOTBUILT;
}
int QSloadBlockStructure(int, int, const int*, const int*, int) {
  return ERR_NOTBUILT;
}
int QSloadSETSData(int, int, const char*, const int*, const int*, const int*) {
  return ERR_NOTBUILT;
}
int QSloadSemiContData(int, int, const int*, const double*, const double*) {
  return ERR_NOTBUILT;
}
int QSsetConstraintProperty(int, int, int) {
  return ERR_NOTBUILT;
}
int QSoptimize(int, int, int*) {
  return ERR_NOTBUILT;
}
int QSoptimizeQP(int, int*) {
  return ERR_NOTBUILT;
}
int QSsolveMIP(int, int*) {
  return ERR_NOTBUILT;
}
int QSsolveMipBnp(int, int, const char*, int*) {
  return ERR_NOTBUILT;
}
int QSgetNextBestMIPSol(int, int*) {
  return ERR_NOTBUILT;
}
int QSsolveGOP(int, int*) {
  return ERR_NOTBUILT;
}
int QSsolveSP(int, int*) {
  return ERR_NOTBUILT;
}
int QSgetSolutionStatus(int, int*) {
  return ERR_NOTBUILT;
}
int QSgetInfo(int, int, void*) {
  return ERR_NOTBUILT;
}
int QSgetErrorRowIndex(int, int*) {
  return ERR_NOTBUILT;
}
int QSgetPrimalSolution(int, double*) {
  return ERR_NOTBUILT;
}
int QSgetReducedCosts(int, double*) {
  return ERR_NOTBUILT;
}
int QSgetSlacks(int, double*) {
  return ERR_NOTBUILT;
}
int QSgetDualSolution(int, double*) {
  return ERR_NOTBUILT;
}
int QSgetMIPSolution(int, double*, double*) {
  return ERR_NOTBUILT;
}
int QSgetMIPSlacks(int, double*) {
  return ERR_NOTBUILT;
}
int QSgetDualMIPsolution(int, double*, double*, double*, double*, int*) {
  return ERR_NOTBUILT;
}
int QSgetCurrentMIPSolutionInfo(int, int*, double*, double*, double*, double*, double*, double*, int*, int*,
                                int*, int*, int*, int*, int*, int*, int*, int*, int*, int*, int*, int*, int*,
                                int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSgetObjectiveRanges(int, double*, double*) {
  return ERR_NOTBUILT;
}
int QSgetConstraintRanges(int, double*, double*) {
  return ERR_NOTBUILT;
}
int QSgetNLPRanges(int, int*, double*, double*, double*, double*, double*, double*) {
  return ERR_NOTBUILT;
}
int QSfindIIS(int, int) {
  return ERR_NOTBUILT;
}
int QSgetIIS(int, int*, int*, int*, int*, int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSfindIUS(int, int) {
  return ERR_NOTBUILT;
}
int QSgetIUS(int, int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSgetDimensions(int, int*, int*, int*, int*, int*, int*, int*, int*, int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSgetLPData(int, int*, double*, double*, double*, char*, int*, int*, double*, int*, double*, double*) {
  return ERR_NOTBUILT;
}
int QSgetNLPData(int, int*, int*, double*, int*, int*, int*, double*, char*) {
  return ERR_NOTBUILT;
}
int QSgetNLPObjectiveData(int, int*, int*, double*) {
  return ERR_NOTBUILT;
}
int QSgetQCData(int, int*, int*, int*, double*) {
  return ERR_NOTBUILT;
}
int QSgetVarType(int, char*) {
  return ERR_NOTBUILT;
}
int QSgetNameData(int, char*, char*, char*, char*, char*, char**, char*, char**, char*) {
  return ERR_NOTBUILT;
}
int QSgetVariableNamej(int, int, char*) {
  return ERR_NOTBUILT;
}
int QSgetConstraintNamei(int, int, char*) {
  return ERR_NOTBUILT;
}
int QSgetConstraintDatai(int, int, char*, char*, double*) {
  return ERR_NOTBUILT;
}
int QSgetLPConstraintDatai(int, int, char*, double*, int*, int*, double*) {
  return ERR_NOTBUILT;
}
int QSgetQCDatai(int, int, int*, int*, int*, double*) {
  return ERR_NOTBUILT;
}
int QSgetInstruct(int, int*, char*, char*, int, int, int*, int*, double*, int*, int*, double*, double*) {
  return ERR_NOTBUILT;
}
int QSgetConstraintProperty(int, int, int*) {
  return ERR_NOTBUILT;
}
int QSgetConeDatai(int, int, char*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSgetConeNamei(int, int, char*) {
  return ERR_NOTBUILT;
}
int QSgetSemiContData(int, int*, int*, double*, double*) {
  return ERR_NOTBUILT;
}
int QSgetSETSData(int, int*, int*, char*, int*, int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSgetBlockStructure(int, int*, int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSdisplayBlockStructure(int, int, int*, int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSfindLtf(int, int*, int*, int*, int*) {
  return ERR_NOTBUILT;
}
int QSreadMPSFile(int, const char*, int) {
  return ERR_NOTBUILT;
}
int QSreadLPFile(int, const char*) {
  return ERR_NOTBUILT;
}
int QSreadMPIFile(int, const char*) {
  return ERR_NOTBUILT;
}
int QSgetFileError(int, int*, char*) {
  return ERR_NOTBUILT;
}
int QSwriteMPSFile(int, const char*, int) {
  return ERR_NOTBUILT;
}
int QSwriteMPIFile(int, const char*) {
  return ERR_NOTBUILT;
}
int QSwritePERSAFile(int, const char*) {
  return ERR_NOTBUILT;
}
int QSwriteSMPSFile(int, const char*, const char*, const char*, int) {
  return ERR_NOTBUILT;
}
int QSwriteSMPIFile(int, const char*, const char*, const char*) {
  return ERR_NOTBUILT;
}
int QSgetDualModel(int, int) {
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
int QSsampCreate(int, int, int* error) {
  if (error) *error = ERR_NOTBUILT;
  return 0;
}
int QSsampSetDistrParam(int, int, double) {
  return ERR_NOTBUILT;
}
int QSsampEvalDistr(int, int, double, double*) {
  return ERR_NOTBUILT;
}
int QSsampDelete(int*) {
  return ERR_NOTBUILT;
}
int QSgetHistogram(int, int, const double*, const double*, double, double, int*, int*, double*, double*,
                   double*, double*, double*) {
  return ERR_NOTBUILT;
}
int QSdateSetBaseDate(int, int, int) {
  return ERR_NOTBUILT;
}
int QSdateToday(int*, int*, int*, int*, int*, double*, int*) {
  return ERR_NOTBUILT;
}
int QSdateDiffSecs(int, int, int, int, int, double, int, int, int, int, int, double, double*) {
  return ERR_NOTBUILT;
}
int QSdateYmdhms(double, int, int, int, int, int, double, int*, int*, int*, int*, int*, double*, int*) {
  return ERR_NOTBUILT;
}
int QSdateIsLeapYear(int) {
  return ERR_NOTBUILT;
}
