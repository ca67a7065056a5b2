// Every call of the engine into the solver library goes through one of these adapters, which fix the
// arguments that the engine never uses. Each answers the library's code: 0 done.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/state.h"
#include "platform/persa/persa9.h"

// Keeps the name and code of a library function that failed, for message 191. The answer is whether it did.
inline bool LIBFAILED(ENGINESTATE& state, std::string_view function, int code) {
  // Zero leaves MSGBUF and ERRARG alone, so a failure noted earlier outlives later successes. Any
  // other code counts as a failure, negative ones too. Nothing is printed here: the caller has to
  // raise the message, as the debugger does by returning MSG_LIBRARY.
  if (code == 0) return false;
  state.errors.MSGBUF = function;
  state.errors.ERRARG[1] = code;
  return true;
}

inline int QSGETHISTOGRAM_F(int any, int count, const double* value, const double* weight, double low,
                            double high, int* bins, int* frequency, double* share, double* cumulative,
                            double* middle, double* lower, double* upper) {
  return QSgetHistogram(any, count, value, weight, low, high, bins, frequency, share, cumulative, middle,
                        lower, upper);
}
inline int QSFINDLTF_F(int model, int* colOrder, int* rowOrder, int* colPlace, int* rowPlace) {
  return QSfindLtf(model, colOrder, rowOrder, colPlace, rowPlace);
}
inline int QSDISPLAYBLOCKSTRUCTURE_F(int model, int blocks, int* colOrder, int* rowOrder, int* colPlace,
                                     int* rowPlace) {
  return QSdisplayBlockStructure(model, blocks, colOrder, rowOrder, colPlace, rowPlace);
}
// Asks for the number of blocks alone; QSGETBLOCKSTRUCTURE_F2 also fetches the blocks of rows and
// columns and the type.
inline int QSGETBLOCKSTRUCTURE_F(int model, int* blocks) {
  return QSgetBlockStructure(model, blocks, nullptr, nullptr, nullptr);
}
// The code comes back through error here, because the return value is a model handle. Testing the
// return value for 0 as with the other adapters would turn success and failure round.
inline int QSGETDETEQMODEL_F(int model, int type, int* error) {
  return QSgetDeteqModel(model, type, error);
}
inline int QSGETDETEQMODELPTR_F(int model, int type, int* error) {
  return QSgetDeteqModelPtr(model, type, error);
}
// Six of the library's arguments stay null, and only the instruction code, the numbers and the
// begin and length of each piece are fetched. Both sizes go in by value, so they must be known
// before the call.
inline int QSGETINSTRUCT_F(int model, int codeLength, int numbers, int* code, double* number, int* begin,
                           int* length) {
  return QSgetInstruct(model, nullptr, nullptr, nullptr, codeLength, numbers, nullptr, code, number, begin,
                       length, nullptr, nullptr);
}
inline int QSSETNUMSTAGES_F(int model, int stages) {
  return QSsetNumStages(model, stages);
}
inline int QSLOADVARIABLESTAGES_F(int model, const int* stage) {
  return QSloadVariableStages(model, stage);
}
inline int QSGETVARIABLESTAGES_F(int model, int* stage) {
  return QSgetVariableStages(model, stage);
}
inline int QSLOADCONSTRAINTSTAGES_F(int model, const int* stage) {
  return QSloadConstraintStages(model, stage);
}
inline int QSGETCONSTRAINTSTAGES_F(int model, int* stage) {
  return QSgetConstraintStages(model, stage);
}
inline int QSLOADSTOCPARDATA_F(int model, const int* stage, const double* value) {
  return QSloadStocParData(model, stage, value);
}
// The arrays need room for the number of entries, which QSGETCORRELATIONMATRIX_F2 can tell
// beforehand.
inline int QSGETCORRELATIONMATRIX_F(int model, int sampled, int type, int* count, int* first, int* second,
                                    double* value) {
  return QSgetCorrelationMatrix(model, sampled, type, count, first, second, value);
}
// Only the count is asked for: sampled is fixed to 0 and type to -1, and the three arrays are
// null. Ask the full form with the same two values if the count is to fit its arrays.
inline int QSGETCORRELATIONMATRIX_F2(int model, int* count) {
  return QSgetCorrelationMatrix(model, 0, -1, count, nullptr, nullptr, nullptr);
}
inline int QSGETSTOCPARDATA_F(int model, int* stage, double* value) {
  return QSgetStocParData(model, stage, value);
}
// Two arguments in front of parameter are null, so the places that change are given by parameter
// numbers alone, whereas QSADDPARAMDISTINDEP_F also takes a row and a column.
inline int QSADDDISCRETEBLOCKS_F(int model, int stage, int outcomes, const double* probability,
                                 const int* begin, const int* parameter, const double* value, int action) {
  return QSaddDiscreteBlocks(model, stage, outcomes, probability, begin, nullptr, nullptr, parameter, value,
                             action);
}
inline int QSLOADSAMPLESIZES_F(int model, const int* size) {
  return QSloadSampleSizes(model, size);
}
inline int QSADDPARAMDISTINDEP_F(int model, int row, int column, int parameter, int distribution, int count,
                                 const double* value, int action) {
  return QSaddParamDistIndep(model, row, column, parameter, distribution, count, value, action);
}
inline int QSSOLVESP_F(int model, int* status) {
  return QSsolveSP(model, status);
}
inline int QSLOADCORRELATIONMATRIX_F(int model, int size, int type, int count, const int* first,
                                     const int* second, const double* value) {
  return QSloadCorrelationMatrix(model, size, type, count, first, second, value);
}
inline int QSWRITESMPIFILE_F(int model, const char* core, const char* time, const char* stoc) {
  return QSwriteSMPIFile(model, core, time, stoc);
}
// Unlike the SMPI writer this one also takes a format. Both spread one model over three files, so
// three names are needed.
inline int QSWRITESMPSFILE_F(int model, const char* core, const char* time, const char* stoc, int format) {
  return QSwriteSMPSFile(model, core, time, stoc, format);
}
// The item decides what value has to point to. The pointer is untyped, so the compiler can't
// notice an int passed where the library writes a double.
inline int QSGETSTOCINFO_F(int model, int item, int index, void* value) {
  return QSgetStocInfo(model, item, index, value);
}
inline int QSWRITESCENARIOSOLUTIONFILE_F(int model, int scenario, const char* file) {
  return QSwriteScenarioSolutionFile(model, scenario, file);
}
// One scenario's solution takes three calls: values and objective here, duals and reduced costs
// through the two adapters that follow. The scenario number must be the same in all three.
inline int QSGETSCENARIOPRIMALSOLUTION_F(int model, int scenario, double* x, double* objective) {
  return QSgetScenarioPrimalSolution(model, scenario, x, objective);
}
inline int QSGETSCENARIODUALSOLUTION_F(int model, int scenario, double* dual) {
  return QSgetScenarioDualSolution(model, scenario, dual);
}
inline int QSGETSCENARIOREDUCEDCOST_F(int model, int scenario, double* reducedCost) {
  return QSgetScenarioReducedCost(model, scenario, reducedCost);
}
inline int QSGETSTOCPAROUTCOMES_F(int model, int scenario, double* outcome, double* probability) {
  return QSgetStocParOutcomes(model, scenario, outcome, probability);
}
// Both handles go in by value, so the model that is to receive the dual has to be created before
// the call.
inline int QSGETDUALMODEL_F(int model, int dualModel) {
  return QSgetDualModel(model, dualModel);
}
// Fetches the whole description of the sets. The arrays have to be sized first, for which
// QSGETSETSDATA_F2 gives the number of sets and of members.
inline int QSGETSETSDATA_F(int model, int* sets, int* members, char* type, int* cardinality, int* length,
                           int* begin, int* column) {
  return QSgetSETSData(model, sets, members, type, cardinality, length, begin, column);
}
inline int QSGETNEXTBESTMIPSOL_F(int model, int* status) {
  return QSgetNextBestMIPSol(model, status);
}
inline int QSGETSETSDATA_F2(int model, int* sets, int* members) {
  return QSgetSETSData(model, sets, members, nullptr, nullptr, nullptr, nullptr, nullptr);
}
// Unlike the reader, this passes neither a total of members nor a length for each set.
inline int QSLOADSETSDATA_F(int model, int sets, const char* type, const int* cardinality, const int* begin,
                            const int* column) {
  return QSloadSETSData(model, sets, type, cardinality, begin, column);
}
// Here the plain name only counts, and the form with the 2 fetches the lists; with the sets it is
// the other way round.
inline int QSGETSEMICONTDATA_F(int model, int* count) {
  return QSgetSemiContData(model, count, nullptr, nullptr, nullptr);
}
inline int QSLOADSEMICONTDATA_F(int model, int count, const int* column, const double* lower,
                                const double* upper) {
  return QSloadSemiContData(model, count, column, lower, upper);
}
// The three arrays run in step: entry i of column, lower and upper describe the same variable.
inline int QSGETSEMICONTDATA_F2(int model, int* count, int* column, double* lower, double* upper) {
  return QSgetSemiContData(model, count, column, lower, upper);
}
inline int QSBUILDLRWMODEL_F(int model) {
  return QSbuildLRWModel(model);
}
inline int QSADDLRWCONSTRAINT_F(int model, char type, int length, const int* code, int* index) {
  return QSaddLRWconstraint(model, type, length, code, index);
}
inline int QSADDLRWOBJECTIVE_F(int model, int sense, int length, const int* code, int* index) {
  return QSaddLRWobjective(model, sense, length, code, index);
}
// The last argument is null: no position is reported for the numbers, while the two adapters above
// hand back an index.
inline int QSADDLRWNUMBERS_F(int model, int count, const double* number) {
  return QSaddLRWNumbers(model, count, number, nullptr);
}
// Takes the dimensions, column types and bounds but no coefficients; the two arguments between the
// types and the bounds stay null.
inline int QSLOADLPINSTROWWISE_F(int model, int rows, int objectives, int columns, const char* colType,
                                 const double* lower, const double* upper) {
  return QSloadLPInstRowWise(model, rows, objectives, columns, colType, nullptr, nullptr, lower, upper);
}
// The entries of one row as pairs of column and coefficient. QSGETLPCONSTRAINTDATAI_F2 tells their
// number first: a count of 3 calls for three places in each array.
inline int QSGETLPCONSTRAINTDATAI_F(int model, int row, char* type, double* rhs, int* count, int* column,
                                    double* coef) {
  return QSgetLPConstraintDatai(model, row, type, rhs, count, column, coef);
}
inline int QSGETLPCONSTRAINTDATAI_F2(int model, int row, int* count) {
  return QSgetLPConstraintDatai(model, row, nullptr, nullptr, count, nullptr, nullptr);
}
// The pointer has to fit the item. The counts in persa_adapters.cpp pass an int, and a wrong type
// goes unnoticed by the compiler.
inline int QSGETINFO_F(int model, int item, void* value) {
  return QSgetInfo(model, item, value);
}
inline int QSSOLVEGOP_F(int model, int* status) {
  return QSsolveGOP(model, status);
}
// Reads the terms of one row, while QSGETQCDATA_F reads those of the whole model at once.
inline int QSGETQCDATAI_F(int model, int row, int* count, int* first, int* second, double* value) {
  return QSgetQCDatai(model, row, count, first, second, value);
}
// There is no argument for the number of terms. It comes from ITEM_QUADRATICS, as in
// QSgetQCVarCount, and each array that is asked for needs that many places.
inline int QSGETQCDATA_F(int model, int* row, int* first, int* second, double* value) {
  return QSgetQCData(model, row, first, second, value);
}
// One of several views of the same library call; each passes null for what it leaves out, so
// nothing has to be allocated for it. This one reads only the row types.
inline int QSGETLPDATA_F(int model, char* rowType) {
  return QSgetLPData(model, nullptr, nullptr, nullptr, nullptr, rowType, nullptr, nullptr, nullptr, nullptr,
                     nullptr, nullptr);
}
// The objective alone: sense and constant are single values, cost is an array over the columns.
inline int QSGETLPDATA_F2(int model, int* sense, double* constant, double* cost) {
  return QSgetLPData(model, sense, constant, cost, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                     nullptr, nullptr);
}
inline int QSGETLPDATA_F3(int model, double* lower, double* upper) {
  return QSgetLPData(model, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                     lower, upper);
}
inline int QSGETLPDATA_F4(int model, double* rhs) {
  return QSgetLPData(model, nullptr, nullptr, nullptr, rhs, nullptr, nullptr, nullptr, nullptr, nullptr,
                     nullptr, nullptr);
}
inline int QSGETCONSTRAINTDATAI_F(int model, int row, char* type, char* nonlinear, double* rhs) {
  return QSgetConstraintDatai(model, row, type, nonlinear, rhs);
}
// The four loaders of names differ only in the argument that is not null: the title here, then the
// objective, the rows and the columns.
inline int QSLOADNAMEDATA_F(int model, const char* title) {
  return QSloadNameData(model, title, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
}
inline int QSLOADNAMEDATA_F2(int model, const char* objective) {
  return QSloadNameData(model, nullptr, objective, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
}
// No length is passed, so the library can't know how large the buffer is, and the caller has to
// provide enough room for the longest name. The same holds for the other adapters that fill a
// plain char array.
inline int QSGETVARIABLENAMEJ_F(int model, int column, char* name) {
  return QSgetVariableNamej(model, column, name);
}
inline int QSGETCONSTRAINTNAMEI_F(int model, int row, char* name) {
  return QSgetConstraintNamei(model, row, name);
}
// A table with one pointer per row, each to a name that ends with a zero. The const keeps the
// table itself from being changed, not the characters.
inline int QSLOADNAMEDATA_F3(int model, char* const* row) {
  return QSloadNameData(model, nullptr, nullptr, nullptr, nullptr, nullptr, row, nullptr, nullptr);
}
inline int QSLOADNAMEDATA_F4(int model, char* const* column) {
  return QSloadNameData(model, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, column, nullptr);
}
inline int QSGETERRORROWINDEX_F(int model, int* row) {
  return QSgetErrorRowIndex(model, row);
}
inline int QSWRITEMODELPARAMETER_F(int model, const char* file) {
  return QSwriteModelParameter(model, file);
}
inline int QSWRITEMPIFILE_F(int model, const char* file) {
  return QSwriteMPIFile(model, file);
}
inline int QSGETQUICKBACKINFO_F(int model, int location, int item, void* value) {
  return QSgetQuickbackInfo(model, location, item, value);
}
inline int QSGETCALLBACKINFO_F(int model, int location, int item, void* value) {
  return QSgetCallbackInfo(model, location, item, value);
}
// The library hands user back to the function, so what it points to must live for as long as the
// callback is set. Null for both takes the callback off again, as the debugger does after its
// search.
inline int QSSETCALLBACK_F(int model, QScallback f, void* user) {
  return QSsetCallback(model, f, user);
}
inline int QSSETMODELLOGFUNC_F(int model, QSlog f, void* user) {
  return QSsetModelLogfunc(model, f, user);
}
// Takes the same function type as the global solver's callback below, so one function can serve
// both.
inline int QSSETMIPCALLBACK_F(int model, QSnewSolution f, void* user) {
  return QSsetMIPCallback(model, f, user);
}
inline int QSSETGOPCALLBACK_F(int model, QSnewSolution f, void* user) {
  return QSsetGOPCallback(model, f, user);
}
inline int QSWRITEPERSAFILE_F(int model, const char* file) {
  return QSwritePERSAFile(model, file);
}
inline int QSWRITEMPSFILE_F(int model, const char* file, int format) {
  return QSwriteMPSFile(model, file, format);
}
inline int QSGETERRORMESSAGE_F(int env, int code, char* text) {
  return QSgetErrorMessage(env, code, text);
}
// Expects the handle of the environment, not of a model. Both are plain ints, so a mix-up compiles
// without a word.
inline int QSSETENVINTPARAMETER_F(int env, int id, int value) {
  return QSsetEnvIntParameter(env, id, value);
}
inline int QSSETENVDOUPARAMETER_F(int env, int id, double value) {
  return QSsetEnvDouParameter(env, id, value);
}
// An int passed as value is widened silently, so an integer parameter given here by mistake shows
// only in the library's code, if at all.
inline int QSSETMODELDOUPARAMETER_F(int model, int id, double value) {
  return QSsetModelDouParameter(model, id, value);
}
inline int QSSETMODELSTOCDOUPARAMETER_F(int model, int id, double value) {
  return QSsetModelStocDouParameter(model, id, value);
}
inline int QSSETMODELSTOCINTPARAMETER_F(int model, int id, int value) {
  return QSsetModelStocIntParameter(model, id, value);
}
// A fraction is cut off without an error on the way in: 0.5 arrives as 0. Parameters with
// fractions belong to QSSETMODELDOUPARAMETER_F.
inline int QSSETMODELINTPARAMETER_F(int model, int id, int value) {
  return QSsetModelIntParameter(model, id, value);
}
inline int QSGETMODELINTPARAMETER_F(int model, int id, int* value) {
  return QSgetModelIntParameter(model, id, value);
}
inline int QSGETFILEERROR_F(int model, int* line, char* text) {
  return QSgetFileError(model, line, text);
}
inline int QSGETCONENAMEI_F(int model, int cone, char* name) {
  return QSgetConeNamei(model, cone, name);
}
inline int QSREADMPIFILE_F(int model, const char* file) {
  return QSreadMPIFile(model, file);
}
inline int QSREADMPSFILE_F(int model, const char* file, int format) {
  return QSreadMPSFile(model, file, format);
}
inline int QSREADLPFILE_F(int model, const char* file) {
  return QSreadLPFile(model, file);
}
inline int QSREADMODELPARAMETER_F(int model, const char* file) {
  return QSreadModelParameter(model, file);
}
// Fetches the duals of the rows alone. QSGETDUALMIPSOLUTION_F2 makes the same library call for the
// reduced costs, so both are needed for a full report.
inline int QSGETDUALMIPSOLUTION_F(int model, double* dual) {
  return QSgetDualMIPsolution(model, nullptr, dual, nullptr, nullptr, nullptr);
}
inline int QSGETMIPSLACKS_F(int model, double* slack) {
  return QSgetMIPSlacks(model, slack);
}
inline int QSGETDUALMIPSOLUTION_F2(int model, double* reducedCost) {
  return QSgetDualMIPsolution(model, nullptr, nullptr, reducedCost, nullptr, nullptr);
}
// Objective and values come together here, while QSGETPRIMALSOLUTION_F gives only the values.
inline int QSGETMIPSOLUTION_F(int model, double* objective, double* x) {
  return QSgetMIPSolution(model, objective, x);
}
inline int QSGETREDUCEDCOSTS_F(int model, double* reducedCost) {
  return QSgetReducedCosts(model, reducedCost);
}
inline int QSGETSLACKS_F(int model, double* slack) {
  return QSgetSlacks(model, slack);
}
inline int QSGETDUALSOLUTION_F(int model, double* dual) {
  return QSgetDualSolution(model, dual);
}
inline int QSGETPRIMALSOLUTION_F(int model, double* x) {
  return QSgetPrimalSolution(model, x);
}
// Takes no method, unlike QSOPTIMIZE_F.
inline int QSSOLVEMIP_F(int model, int* status) {
  return QSsolveMIP(model, status);
}
inline int QSGETSOLUTIONSTATUS_F(int model, int* status) {
  return QSgetSolutionStatus(model, status);
}
// The return value tells whether the call went through, and status what became of the model, so a
// code of 0 alone does not prove an optimum. CONCURRENTSOLVE passes 1 for primal, 2 for dual
// simplex and 3 for the barrier as method.
inline int QSOPTIMIZE_F(int model, int method, int* status) {
  return QSoptimize(model, method, status);
}
inline int QSOPTIMIZEQP_F(int model, int* status) {
  return QSoptimizeQP(model, status);
}
// Arrays that are not wanted may be null, which the counting functions make use of: one asks only
// for the marks of the rows, the other only for column lengths and the objective's list.
inline int QSGETNLPDATA_F(int model, int* colBegin, int* colLength, double* coef, int* coefRow, int* objCount,
                          int* objColumn, double* objCoef, char* rowNonlinear) {
  return QSgetNLPData(model, colBegin, colLength, coef, coefRow, objCount, objColumn, objCoef, rowNonlinear);
}
inline int QSLOADVARSTARTPOINT_F(int model, const double* x) {
  return QSloadVarStartPoint(model, x);
}
inline int QSLOADMIPVARSTARTPOINT_F(int model, const double* x) {
  return QSloadMIPVarStartPoint(model, x);
}
// Entry i of column and of x belong together: with count 2, columns 4 and 7 and values 1.5 and 0,
// only those two get a starting value. A 0 is a value like any other here, not a gap.
inline int QSLOADMIPVARSTARTPOINTPARTIAL_F(int model, int count, const int* column, const double* x) {
  return QSloadMIPVarStartPointPartial(model, count, column, x);
}
inline int QSLOADVARSTARTPOINTPARTIAL_F(int model, int count, const int* column, const double* x) {
  return QSloadVarStartPointPartial(model, count, column, x);
}
inline int QSLOADVARPRIORITIES_F(int model, const int* priority) {
  return QSloadVarPriorities(model, priority);
}
// Takes the address of the handle, as the deletion of samplers and environments does, so the
// caller needs a variable and not just a value.
inline int QSDELETEMODEL_F(int* model) {
  return QSdeleteModel(model);
}
inline int QSGETVARTYPE_F(int model, char* type) {
  return QSgetVarType(model, type);
}
// A sampler is created, given its parameters one by one through QSSAMPSETDISTRPARAM_F, then
// evaluated, and in the end deleted. The return value is its handle, and the code comes back
// through error.
inline int QSSAMPCREATE_F(int env, int distribution, int* error) {
  return QSsampCreate(env, distribution, error);
}
inline int QSSAMPDELETE_F(int* sampler) {
  return QSsampDelete(sampler);
}
inline int QSSAMPSETDISTRPARAM_F(int sampler, int index, double value) {
  return QSsampSetDistrParam(sampler, index, value);
}
inline int QSSAMPEVALDISTR_F(int sampler, int kind, double x, double* value) {
  return QSsampEvalDistr(sampler, kind, x, value);
}
// Returns the handle; the code goes to error. Whoever creates a model has to delete it with
// QSDELETEMODEL_F.
inline int QSCREATEMODEL_F(int env, int* error) {
  return QScreateModel(env, error);
}
// CONCURRENTSOLVE takes a handle of 0 to mean that there is no copy. The copy is a model of its
// own and has to be deleted separately from the first.
inline int QSCOPYMODEL_F(int model, int* error) {
  return QScopyModel(model, error);
}
inline int QSGETSCENARIOMODEL_F(int model, int scenario, int* error) {
  return QSgetScenarioModel(model, scenario, error);
}
// Leaves the outcomes out, so that no array for them is needed when only the scenario's
// probability is wanted.
inline int QSGETSTOCPAROUTCOMES_F2(int model, int scenario, double* probability) {
  return QSgetStocParOutcomes(model, scenario, nullptr, probability);
}
inline int QSDELETEENV_F(int* env) {
  return QSdeleteEnv(env);
}
// The library's argument after the rows is fixed to null. Other sizes may be null as well:
// DIMENSIONS leaves out the lengths of the names unless they are wanted.
inline int QSGETDIMENSIONS_F(int model, int* columns, int* rows, int* linearNz, int* quadraticNz, int* coneNz,
                             int* nonlinearRowNz, int* nonlinearObjNz, int* columnNameLength,
                             int* rowNameLength, int* coneNameLength) {
  return QSgetDimensions(model, columns, rows, nullptr, linearNz, quadraticNz, coneNz, nonlinearRowNz,
                         nonlinearObjNz, columnNameLength, rowNameLength, coneNameLength);
}
// The order differs from the library's: rows come before coefficients here, after them there. The
// two pointers have different types, so the compiler catches a swap.
inline int QSGETLPDATA_F5(int model, int* colBegin, int* coefRow, double* coef) {
  return QSgetLPData(model, nullptr, nullptr, nullptr, nullptr, nullptr, colBegin, nullptr, coef, coefRow,
                     nullptr, nullptr);
}
// The only view that passes each argument through, for callers that need the whole linear part in
// one call.
inline int QSGETLPDATA_F6(int model, int* sense, double* constant, double* cost, double* rhs, char* rowType,
                          int* colBegin, int* colLength, double* coef, int* coefRow, double* lower,
                          double* upper) {
  return QSgetLPData(model, sense, constant, cost, rhs, rowType, colBegin, colLength, coef, coefRow, lower,
                     upper);
}
// Increase comes before decrease, as in the ranges of the constraints. Both are double arrays, so
// nothing but the order tells them apart.
inline int QSGETOBJECTIVERANGES_F(int model, double* increase, double* decrease) {
  return QSgetObjectiveRanges(model, increase, decrease);
}
inline int QSGETCONSTRAINTRANGES_F(int model, double* increase, double* decrease) {
  return QSgetConstraintRanges(model, increase, decrease);
}
inline int QSGETVERSIONINFO_F(char* version, char* buildDate) {
  return QSgetVersionInfo(version, buildDate);
}
inline int QSADDCHANCECONSTRAINT_F(int model, int sense, int count, const int* row, double probability,
                                   double weight) {
  return QSaddChanceConstraint(model, sense, count, row, probability, weight);
}
// Sets are numbered from 0, as QSgetCCPRowCount walks them. That function asks for the count alone
// with null for the rest, which is also the way to size the row array.
inline int QSGETCHANCECONSTRAINT_F(int model, int set, int* sense, int* count, int* row, double* probability,
                                   double* weight) {
  return QSgetChanceConstraint(model, set, sense, count, row, probability, weight);
}
inline int QSSETCONSTRAINTPROPERTY_F(int model, int row, int property) {
  return QSsetConstraintProperty(model, row, property);
}
inline int QSGETSTOCCCPINFO_F(int model, int item, int scenario, int set, void* value) {
  return QSgetStocCCPInfo(model, item, scenario, set, value);
}
inline int QSGETCONSTRAINTPROPERTY_F(int model, int row, int* property) {
  return QSgetConstraintProperty(model, row, property);
}
inline int QSDATEISLEAPYEAR_F(int year) {
  return QSdateIsLeapYear(year);
}
inline int QSDATESETBASEDATE_F(int year, int month, int day) {
  return QSdateSetBaseDate(year, month, day);
}
inline int QSDATEDIFFSECS_F(int year1, int month1, int day1, int hour1, int minute1, double second1,
                            int year2, int month2, int day2, int hour2, int minute2, double second2,
                            double* seconds) {
  return QSdateDiffSecs(year1, month1, day1, hour1, minute1, second1, year2, month2, day2, hour2, minute2,
                        second2, seconds);
}
// The moment goes in as six values and comes back as seven, the weekday being added. Seconds are
// doubles throughout, the other parts ints.
inline int QSDATEYMDHMS_F(double seconds, int year, int month, int day, int hour, int minute, double second,
                          int* outYear, int* outMonth, int* outDay, int* outHour, int* outMinute,
                          double* outSecond, int* outWeekday) {
  return QSdateYmdhms(seconds, year, month, day, hour, minute, second, outYear, outMonth, outDay, outHour,
                      outMinute, outSecond, outWeekday);
}
inline int QSDATETODAY_F(int* year, int* month, int* day, int* hour, int* minute, double* second,
                         int* weekday) {
  return QSdateToday(year, month, day, hour, minute, second, weekday);
}
inline int QSCREATEENVPRODCODE_F(int product, int* error) {
  return QScreateEnvProdCode(product, error);
}
// One code array holds the instructions of the objectives and the rows, and the begin and length
// arrays cut it into pieces: begin 10 with length 4 means the entries 10 to 13. The argument
// between codeLength and number stays null.
inline int QSLOADNLPCODE_F(int model, int rows, int objectives, int columns, int numbers, const int* sense,
                           const char* rowType, const char* colType, const int* code, int codeLength,
                           const double* number, const double* start, const int* objBegin,
                           const int* objLength, const int* rowBegin, const int* rowLength,
                           const double* lower, const double* upper) {
  return QSloadNLPCode(model, rows, objectives, columns, numbers, sense, rowType, colType, code, codeLength,
                       nullptr, number, start, objBegin, objLength, rowBegin, rowLength, lower, upper);
}
// A first entry of -1 stands for having no blocks for the columns, and the library then gets null.
// A null pointer is passed on as it is, since it is tested before the entry is read.
inline int QSLOADBLOCKSTRUCTURE_F(int model, int blocks, const int* rowBlock, const int* colBlock, int type) {
  return QSloadBlockStructure(model, blocks, rowBlock, colBlock && *colBlock == -1 ? nullptr : colBlock,
                              type);
}
inline int QSGETBLOCKSTRUCTURE_F2(int model, int* blocks, int* rowBlock, int* colBlock, int* type) {
  return QSgetBlockStructure(model, blocks, rowBlock, colBlock, type);
}
inline int QSGETCONEDATAI_F(int model, int cone, char* type, int* count, int* column) {
  return QSgetConeDatai(model, cone, type, count, column);
}
inline int QSGETCURRENTMIPSOLUTIONINFO_F(int model, int* status, double* objective, double* infeasibility,
                                         double* bound, double* simplexIterations, double* barrierIterations,
                                         double* nlpIterations, int* branches, int* openNodes) {
  // Takes up the sixteen results that the engine does not use. Each gets a place of its own, and
  // nothing reads them afterwards.
  int none[16];
  return QSgetCurrentMIPSolutionInfo(
      model, status, objective, infeasibility, bound, simplexIterations, barrierIterations, nlpIterations,
      branches, openNodes, none, none + 1, none + 2, none + 3, none + 4, none + 5, none + 6, none + 7,
      none + 8, none + 9, none + 10, none + 11, none + 12, none + 13, none + 14, none + 15);
}
// The solve status is read afterwards, with GETMODELSTATUS.
inline int QSSOLVEMIPBNP_F(int model, int blocks) {
  int status;
  return QSsolveMipBnp(model, blocks, nullptr, &status);
}
// Without an array that pair is not asked for.
inline int QSGETNLPRANGES_F(int model, int* available, double* rowIncrease, double* rowDecrease,
                            double* colIncrease, double* colDecrease) {
  return QSgetNLPRanges(model, available, rowIncrease, rowDecrease, colIncrease, colDecrease, nullptr,
                        nullptr);
}
// As with the callbacks, user has to stay alive for as long as the function is set.
inline int QSSETUSERCALC_F(int model, QSusercalc f, void* user) {
  return QSsetUsercalc(model, f, user);
}
// Answers with an error code and not with 0, so that callers treat it like any writer that has
// failed.
inline int QSWRITENOTSUPPORTED() {
  return persa::ERR_FORMAT;
} // in place of a writer that cannot take the model
// Answers success without touching a status, so the caller must not read one that it has not set
// before.
inline int QSNOSOLVE() {
  return 0;
} // in place of a solve that is not wanted

// Counts that take several calls; the count is 0 when the code is not.
int QSgetNLPConstraintCount(int model, int& count); // constraints with nonlinear terms
int QSgetNLPVarCount(int model, int& count);        // variables that occur nonlinearly
int QSgetQCVarCount(int model, int& count);         // variables in quadratic terms
int QSgetQCRowCount(int model, int& count);         // rows with quadratic terms, the objective among them
int QSgetObjectiveNZCount(int model, int& count);   // variables in the objective
int QSgetCCPRowCount(int model, int& count);        // rows in all chance-constraint sets

// The names that the library keeps.
struct NAMEDATA {
  // Strings of their own, not pointers into the library's buffers, so they stay valid after the
  // model is deleted.
  std::string title, objective, rhs, range, bound;
  std::vector<std::string> rows, columns;
};
// With a code other than 0 the structure keeps what it held before.
int QSGETNAMEDATA_F(int model, NAMEDATA& names);

// Search for a conflict, then its lists; a limit or a stop leaves a usable part.
int QSFINDANDGETIIS_F(int model, int* sufficientRows, int* rows, int* row, int* sufficientBounds, int* bounds,
                      int* column, int* kind, int level);
int QSFINDANDGETIUS_F(int model, int* sufficient, int* count, int* column, int level);

// The user's own function library, MYUSER.so beside the program.
void LOADMYUSERDLL(ENGINESTATE& state);
void CALLMYUSER(ENGINESTATE& state, int count, double* args, double& result);
void FREEMYUSERDLL(ENGINESTATE& state);
