// persa9: the solver library. It takes a model as instruction lists, finds out by itself what kind of model
// it is, solves it, and answers every question about the model and its solution.
//
// Every function returns 0 or an error code (persa::ERR_...), unless it returns a handle: then the code goes
// to *error. Handles are positive; 0 is none. Indexes count from 0. An output pointer may be null. Names are
// NUL-terminated and have at most 255 characters. Different models may be used from several threads at once,
// one model from one thread.
//
// A row is "expression, relation, 0"; its right-hand side is minus its constant. Slack = right-hand side -
// activity, for every row letter. Dual = change of the objective per unit of right-hand side; reduced cost =
// cost - sum of dual x coefficient; both in the user's sense, for a minimum and a maximum. From 1e30 on a
// bound is infinite; it is given back as +-1e30.
#pragma once

namespace persa {
// Error codes
enum Error : int {
  ERR_NONE = 0,
  ERR_MEMORY = 2001,
  ERR_OPEN = 2002,   // file cannot be opened
  ERR_INDEX = 2010,  // index or argument outside its range
  ERR_NOFILE = 2013, // file not found
  ERR_ITERLIMIT = 2016,
  ERR_TIMELIMIT = 2017,
  ERR_NOTCONVEX = 2018, // never returned: such a model is solved with STATUS_LOCALOPT
  ERR_NOVALUE = 2019,   // a row cannot be computed whatever its variables are
  ERR_STOPPED = 2023,   // a callback stopped the work; a solution may exist
  ERR_EQSTOPPED = 2026, // the same while the deterministic equivalent was built
  ERR_FORMAT = 2029,    // the file format cannot hold the model
  ERR_NOTGLOBAL = 2038, // a function that the global solver cannot treat
  ERR_NOTLINEAR = 2054,
  ERR_FEWSAMPLES = 2371,
  ERR_STAGEEMPTY = 2376, // a stage without a decision variable
  ERR_NOSAMPLING = 2381, // nothing to sample; harmless
  ERR_HANDLE = 2100,
  ERR_NOTNOW = 2101,
  ERR_NORESULT = 2102,
  ERR_PARAMETER = 2103, // parameter unknown or of the other type
  ERR_VALUE = 2104,     // value out of range
  ERR_ITEM = 2105,
  ERR_FILE = 2106, // file not valid: QSgetFileError
  ERR_WRITE = 2107,
  ERR_CORRELATION = 2108,
  ERR_SEMITWICE = 2109, // semicontinuous column given twice
  ERR_SEMIBOUNDS = 2110,
  ERR_LIST = 2111, // instruction list malformed
  ERR_NOBLOCKS = 2112,
  ERR_SOLVER = 2113,
};

enum Status : int {
  STATUS_OPTIMAL = 1,
  STATUS_INFEASIBLE = 3, // also: nothing better than the hurdle
  STATUS_UNBOUNDED = 4,
  STATUS_FEASIBLE = 5, // stopped early with a solution
  STATUS_INFORUNB = 6, // infeasible or unbounded: nobody knows
  STATUS_LOCALOPT = 8,
  STATUS_LOCALINFEAS = 9,
  STATUS_CUTOFF = 10, // stopped at the hurdle with a solution
  STATUS_NUMERR = 11, // QSgetErrorRowIndex names the row
  STATUS_UNKNOWN = 12,
  STATUS_NOTLOADED = 13,
  STATUS_LOADED = 14,
};

// Items of QSgetInfo. (int) and (double) say what value points to.
enum Item : int {
  ITEM_ROWS = 11010,          // (int)
  ITEM_COLUMNS = 11011,       // (int)
  ITEM_NONZEROS = 11012,      // (int) of the rows, linear and nonlinear, without quadratic terms
  ITEM_INTEGERS = 11013,      // (int) general integers
  ITEM_BINARIES = 11014,      // (int)
  ITEM_QUADRATICS = 11016,    // (int) quadratic terms
  ITEM_CONES = 11033,         // (int) 0
  ITEM_NUMBERS = 11057,       // (int) numbers of the instruction lists
  ITEM_WORDS = 11058,         // (int) words of the instruction lists
  ITEM_SEMIDEFINITES = 11061, // (int) rows that want a matrix to be semidefinite
  ITEM_CLASS = 12956,         // (int) a ModelClass

  ITEM_OBJECTIVE = 11201,        // (double)
  ITEM_INFEASIBILITY = 11203,    // (double)
  ITEM_STATUS = 11205,           // (int)
  ITEM_BARRIERITERS = 11209,     // (int)
  ITEM_SIMPLEXITERS = 11210,     // (int)
  ITEM_BESTSTART = 11215,        // (int) from 0
  ITEM_METHOD = 11224,           // (int) the method that finished: 1 primal, 2 dual, 3 barrier
  ITEM_MIPSTATUS = 11300,        // (int) the same as ITEM_STATUS
  ITEM_MIPOBJECTIVE = 11301,     // (double) the same as ITEM_OBJECTIVE
  ITEM_MIPINFEASIBILITY = 11353, // (double) the same as ITEM_INFEASIBILITY
  ITEM_INTINFEASIBILITY = 11354, // (double)
  ITEM_GOPOBJECTIVE = 11600,     // (double) the same as ITEM_OBJECTIVE
  ITEM_IISOPEN = 11857,          // (int) steps of the search for a conflict: open, done
  ITEM_IISDONE = 11858,          // (int)

  // Progress during a callback, the final figures afterwards
  ITEM_NOWINFEASIBILITY = 11700, // (double)
  ITEM_NOWOBJECTIVE = 11701,     // (double)
  ITEM_NOWBEST = 11702,          // (double) best integer objective
  ITEM_NOWITERATIONS = 11703,    // (int)
  ITEM_NOWBOUND = 11704,         // (double)
  ITEM_NOWSTATUS = 11705,        // (int)
  ITEM_NOWSTEPS = 11707,         // (int) branches or starts done
  ITEM_NOWOPEN = 11708,          // (int) open nodes

  // Stochastic models. QSgetInfo and QSgetStocInfo answer them alike; 1e30 is a value that there is not.
  ITEM_SCENARIOS = 13221,          // (double) known before the solve
  ITEM_PARAMETERS = 13285,         // (int) random parameters
  ITEM_CHANCESETS = 13299,         // (int)
  ITEM_STOCSTATUS = 13218,         // (int) the same as ITEM_STATUS
  ITEM_STOCINFEASIBILITY = 13203,  // (double)
  ITEM_INFEASIBLESCENARIO = 13286, // (int) -1: each is feasible by itself; ERR_NORESULT: unknown
  ITEM_EV = 13201,                 // (double) expected objective
  ITEM_WS = 13288,                 // (double) the same if the outcomes were known before
  ITEM_EVPI = 13202,               // (double) the difference: what it is worth to know them
  ITEM_EM = 13287,                 // (double) expected objective of what mean outcomes ask to do at once
  ITEM_EVMU = 13289,               // (double) the difference: what it costs to plan with them

  // Size of the deterministic equivalent that was built last (int)
  ITEM_EQCOLUMNS = 13236,
  ITEM_EQROWS = 13234,
  ITEM_EQINTEGERS = 13260, // general ones
  ITEM_EQBINARIES = 13261,
  ITEM_EQNLROWS = 13292,        // rows that are not linear
  ITEM_EQNLOBJECTIVE = 13256,   // 1 when the objective is not
  ITEM_EQNONZEROS = 13293,      // of the rows
  ITEM_EQOBJNONZEROS = 13252,   // of the objective
  ITEM_EQNLCOLUMNS = 13259,     // columns that enter nonlinearly
  ITEM_EQQUADCOLUMNS = 13329,   // columns of quadratic terms
  ITEM_EQNLNONZEROS = 13263,    // nonlinear ones of the rows
  ITEM_EQNLOBJNONZEROS = 13264, // nonlinear ones of the objective
  ITEM_EQQUADNONZEROS = 13265,  // quadratic terms

  ITEM_CHANCEFAILS = 13311, // QSgetStocCCPInfo: (int) 1 when the set fails; ITEM_INFEASIBILITY: by how much
};

enum ModelClass : int {
  CLASS_LP = 10,
  CLASS_QP = 11,
  CLASS_NLP = 14,
  CLASS_MILP = 15,
  CLASS_MIQP = 16,
  CLASS_MINLP = 19,
  CLASS_CONVEXQP = 20,
  CLASS_CONVEXMIQP = 22,
};

// Parameters that act; the library keeps some more for its callers, without effect. -1 = no limit.
enum Parameter : int {
  PAR_ITERLIMIT = 1030, // simplex iterations
  PAR_TIMELIMIT = 1252, // seconds
  PAR_NLPITERLIMIT = 2513,
  PAR_MIPITERLIMIT = 5342, // (double)
  PAR_MIPTIMELIMIT = 5300,
  PAR_GOPTIMELIMIT = 6406,
  PAR_IISITERLIMIT = 1558, // (double)
  PAR_IISTIMELIMIT = 1559,
  PAR_FEASTOL = 1254,    // (double) linear
  PAR_OPTTOL = 1257,     // (double) linear
  PAR_NLPFEASTOL = 2506, // (double)
  PAR_NLPOPTTOL = 2507,  // (double)
  PAR_INTTOL = 5305,     // (double) absolute integrality
  PAR_RELINTTOL = 5306,  // (double) relative integrality
  PAR_ABSGAP = 5347,     // (double)
  PAR_RELGAP = 5308,     // (double) after PAR_RELGAPTIME seconds
  PAR_RELGAPTIME = 5301,
  PAR_GOPOPTTOL = 6400, // (double)
  PAR_GOPBOXTOL = 6404, // (double)
  PAR_SCALING = 1029,
  PAR_PRIMALPRICING = 1031,
  PAR_DUALPRICING = 1037,
  PAR_REFACTOR = 1032,
  PAR_DECOMPOSE = 1027, // 2 solves independent blocks one by one
  PAR_PRESOLVE = 1041,  // 0 off
  PAR_CROSSOVER = 1251,
  PAR_IISMETHOD = 1552,
  PAR_IUSMETHOD = 1553,
  PAR_HURDLE = 5322,    // (double)
  PAR_USEHURDLE = 5323, // 0 off
  PAR_NODECHOICE = 5304,
  PAR_BRANCHING = 5326, // 0 both, 1 up, 2 down
  PAR_STRONGBRANCH = 5324,
  PAR_BINARIESFIRST = 5335, // not 0: branches on 0/1 columns before others
  PAR_COLDMETHOD = 5327,
  PAR_WARMMETHOD = 5328,
  PAR_HEURISTICS = 5319,
  PAR_ROOTCUTPASSES = 5309,
  PAR_TREECUTPASSES = 5310,
  PAR_ROOTCUTS = 5314, // CUT_... together
  PAR_TREECUTS = 5315,
  PAR_PROBING = 5303,
  PAR_CUTNODES = 5318, // 0 the root, 1 all nodes, 10 where it helps
  PAR_BIGM = 5355,     // (double)
  PAR_NLPSOLVER = 2501,
  PAR_DERIVATIVES = 2505,
  PAR_DIFFERENCES = 2520,
  PAR_QUADRATICS = 2519, // 1 recognises quadratic rows
  PAR_STARTS = 2521,
  PAR_USEGLOBAL = 1562,
  PAR_BOXBOUND = 6405,    // (double)
  PAR_BOXBOUNDUSE = 6417, // 0 none, 1 all columns, 2 those without a bound of their own
  PAR_BOXSPLITTING = 6408,
  PAR_BOXORDER = 6412, // 0 deepest first, 1 lowest bound
  PAR_BOXTERMS = 6414, // 0 2 6 18
  PAR_LINEARISE = 2514,
  PAR_LINEARBIGM = 5338,  // (double)
  PAR_LINEARDELTA = 5339, // (double)
  PAR_SAMPLESIZE = 6601,  // for each stage
  PAR_SAMPLESEED = 6602,
  PAR_STOCMETHOD = 6603, // every value solves the deterministic equivalent
  PAR_STOCSOLVER = 6605,
  PAR_STOCITERLIMIT = 6606,
  PAR_EXPECTEDVALUES = 6609,
  PAR_SAMPLECONTINUOUS = 6611, // 0 samples tables too that have more outcomes than the sample size
  PAR_MAXSCENARIOS = 6613,     // beyond them tables are sampled
  PAR_STOCTIMELIMIT = 6616,    // (double)
  PAR_STOCBIGM = 6641,         // (double)
  PAR_THREADS = 1048,
  PAR_BLOCKMETHOD = 8016, // 1, 2 search, 4 by row name, 5 as loaded
};

// Cuts of integer solves.
enum {
  CUT_CLIQUES = 2,
  CUT_FLOWS = 4,
  CUT_LIFTED = 8,     // no effect
  CUT_LOCATIONS = 16, // no effect
  CUT_DISAGGREGATED = 32,
  CUT_KNAPSACKS = 64,
  CUT_LATTICES = 128, // no effect
  CUT_GOMORY = 256,
  CUT_ROUNDED = 512,
  CUT_DIVISORS = 1024,  // no effect
  CUT_OBJECTIVE = 2048, // no effect
  CUT_BASES = 4096,     // no effect
  CUT_RESERVED = 16384, // always set
  CUT_ALL = 24574
};

// Kinds of sets in QSloadSETSData, as bytes
enum SetKind : int {
  SET_SOS1 = 1,
  SET_SOS2 = 2,
  SET_ONE = 3,         // exactly one member is 1
  SET_CARDINALITY = 4, // at most `cardinality` members are not 0
};

// Kinds of correlation between random parameters
enum CorrelationKind : int { CORRELATION_PEARSON = 1, CORRELATION_KENDALL = 2, CORRELATION_SPEARMAN = 3 };

// Properties of a row: declared convex
enum RowProperty : int { ROW_CONVEXLE = 3, ROW_CONVEXGE = 4, ROW_NOPROPERTY = -100 };
} // namespace persa

// What the functions return: the compiler finds whoever drops it.
#define QSINT [[nodiscard]] int

#pragma GCC visibility push(default)
extern "C" {
typedef int (*QScallback)(int model, int location, void* user);                         // nonzero: stop
typedef int (*QSnewSolution)(int model, void* user, double objective, const double* x); // nonzero: stop
typedef int (*QSlog)(int model, const char* line, void* user);                          // nonzero: stop
typedef int (*QSusercalc)(int model, int count, const double* args, void* user, double* result);

// Environment, models, parameters
QSINT QScreateEnvProdCode(int product, int* error);     // new environment handle; no licence, product ignored
QSINT QSdeleteEnv(int* env);                            // clears the word
QSINT QScreateModel(int env, int* error);               // new empty model; takes the environment's parameters
QSINT QScopyModel(int model, int* error);               // full copy: data, parameters, callbacks
QSINT QSdeleteModel(int* model);                        // clears the word
QSINT QSgetVersionInfo(char* version, char* buildDate); // at most 63 characters each
QSINT QSgetErrorMessage(int env, int code, char* text); // 0 when the code has a text (below 1000 characters)
QSINT QSsetEnvIntParameter(int env, int id, int value);
QSINT QSsetEnvDouParameter(int env, int id, double value);
QSINT QSsetModelIntParameter(int model, int id, int value);
QSINT QSsetModelDouParameter(int model, int id, double value);
QSINT QSsetModelStocIntParameter(int model, int id, int value); // the same store as the two above
QSINT QSsetModelStocDouParameter(int model, int id, double value);
QSINT QSgetModelIntParameter(int model, int id, int* value);
// lines "number value"; can set numbers, nothing else
QSINT QSreadModelParameter(int model, const char* file);
QSINT QSwriteModelParameter(int model, const char* file); // all parameters in that form

// Callbacks: a null function removes one. They run on the thread that called the solve or the load, at its
// start, at least four times a second, and once at the end with the final figures (that answer is ignored).
// Any other nonzero answer stops the work, which then returns ERR_STOPPED and keeps what it has; an exception
// stops it with ERR_SOLVER, or ERR_MEMORY. A callback may query its model, not change or solve it
// (ERR_NOTNOW).
QSINT QSsetCallback(int model, QScallback f, void* user);
QSINT QSsetMIPCallback(int model, QSnewSolution f, void* user); // each new incumbent
QSINT QSsetGOPCallback(int model, QSnewSolution f, void* user); // the same for the global solver
QSINT QSsetModelLogfunc(int model, QSlog f, void* user);        // one text line a call
QSINT QSsetUsercalc(int model, QSusercalc f, void* user);       // value of USER; nonzero: evaluation failed
QSINT QSgetQuickbackInfo(int model, int location, int item, void* value); // during a callback
QSINT QSgetCallbackInfo(int model, int location, int item, void* value); // the same items, also while loading

// Loading (the library copies everything)
// the whole model as lists, the objective first; start may be null; colIndex is not looked at
QSINT QSloadNLPCode(int model, int rows, int objectives, int columns, int numbers, const int* sense,
                    const char* rowType, const char* colType, const int* code, int codeLength,
                    const int* colIndex, const double* number, const double* start, const int* objBegin,
                    const int* objLength, const int* rowBegin, const int* rowLength, const double* lower,
                    const double* upper);
// opens row-wise loading
QSINT QSloadLPInstRowWise(int model, int rows, int objectives, int columns, const char* colType,
                          const int* colIndex, const double* start, const double* lower, const double* upper);
QSINT QSaddLRWNumbers(int model, int count, const double* number, const int* reserved);  // appends numbers
QSINT QSaddLRWobjective(int model, int sense, int length, const int* code, int* index);  // ERR_NOTLINEAR
QSINT QSaddLRWconstraint(int model, char type, int length, const int* code, int* index); // ERR_NOTLINEAR
QSINT QSbuildLRWModel(int model); // ends row-wise loading
// null keeps that part
QSINT QSloadNameData(int model, const char* title, const char* objective, const char* rhs, const char* range,
                     const char* bound, char* const* row, char* const* column, char* const* cone);
QSINT QSloadVarStartPoint(int model, const double* x);
QSINT QSloadMIPVarStartPoint(int model, const double* x); // first incumbent when feasible
QSINT QSloadVarStartPointPartial(int model, int count, const int* column, const double* x);
QSINT QSloadMIPVarStartPointPartial(int model, int count, const int* column, const double* x);
QSINT QSloadVarPriorities(int model, const int* priority); // one a column, larger first
// type 0; block 0 links
QSINT QSloadBlockStructure(int model, int blocks, const int* rowBlock, const int* colBlock, int type);
// begin has sets + 1 entries
QSINT QSloadSETSData(int model, int sets, const char* type, const int* cardinality, const int* begin,
                     const int* column);
QSINT QSloadSemiContData(int model, int count, const int* column, const double* lower, const double* upper);
QSINT QSsetConstraintProperty(int model, int row, int property);

// Solving
QSINT QSoptimize(int model, int method, int* status); // continuous; 0 free, 1 primal, 2 dual, 3 barrier
QSINT QSoptimizeQP(int model, int* status);           // quadratic, with integers too
QSINT QSsolveMIP(int model, int* status);             // linear or nonlinear with integers
// same optimum as QSsolveMIP; sets the blocks
QSINT QSsolveMipBnp(int model, int blocks, const char* file, int* status);
QSINT QSgetNextBestMIPSol(int model, int* status); // 0/1 models; STATUS_INFEASIBLE when none is left
QSINT QSsolveGOP(int model, int* status);          // ERR_NOTGLOBAL when a list holds RAND or USER
QSINT QSsolveSP(int model, int* status);

// Results
QSINT QSgetSolutionStatus(int model, int* status);
QSINT QSgetInfo(int model, int item, void* value); // int or double by item
QSINT QSgetErrorRowIndex(int model, int* row);     // -1 objective, -2 unknown
QSINT QSgetPrimalSolution(int model, double* x);
QSINT QSgetReducedCosts(int model, double* reducedCost);
QSINT QSgetSlacks(int model, double* slack);
QSINT QSgetDualSolution(int model, double* dual);
QSINT QSgetMIPSolution(int model, double* objective, double* x);
QSINT QSgetMIPSlacks(int model, double* slack);
// solves the continuous model with the integers fixed
QSINT QSgetDualMIPsolution(int model, double* x, double* dual, double* reducedCost, double* slack,
                           int* status);
// r10 to r25 give 0
QSINT QSgetCurrentMIPSolutionInfo(int model, int* status, double* objective, double* infeasibility,
                                  double* bound, double* simplexIterations, double* barrierIterations,
                                  double* nlpIterations, int* branches, int* openNodes, int* r10, int* r11,
                                  int* r12, int* r13, int* r14, int* r15, int* r16, int* r17, int* r18,
                                  int* r19, int* r20, int* r21, int* r22, int* r23, int* r24, int* r25);
// allowable changes, 0 or more, 1e30 = none
QSINT QSgetObjectiveRanges(int model, double* increase, double* decrease);
QSINT QSgetConstraintRanges(int model, double* increase, double* decrease); // of each right-hand side
// ranges of the model linearised at the solution
QSINT QSgetNLPRanges(int model, int* available, double* rowIncrease, double* rowDecrease, double* colIncrease,
                     double* colDecrease, double* r7, double* r8);
QSINT QSfindIIS(int model, int level); // a limit or a stop leaves a usable partial set
// counts, then lists, sufficient ones first; kind -1 lower, 1 upper bound
QSINT QSgetIIS(int model, int* sufficientRows, int* rows, int* row, int* sufficientBounds, int* bounds,
               int* column, int* kind);
QSINT QSfindIUS(int model, int level);
QSINT QSgetIUS(int model, int* sufficient, int* count, int* column);

// Reading the model back
// lengths count each name's NUL
QSINT QSgetDimensions(int model, int* columns, int* rows, int* cones, int* linearNz, int* quadraticNz,
                      int* coneNz, int* nonlinearRowNz, int* nonlinearObjNz, int* columnNameLength,
                      int* rowNameLength, int* coneNameLength);
// colBegin has columns + 1 entries
QSINT QSgetLPData(int model, int* sense, double* constant, double* cost, double* rhs, char* rowType,
                  int* colBegin, int* colLength, double* coef, int* coefRow, double* lower, double* upper);
// coef before coefRow; rowNonlinear 0 or 1
QSINT QSgetNLPData(int model, int* colBegin, int* colLength, double* coef, int* coefRow, int* objCount,
                   int* objColumn, double* objCoef, char* rowNonlinear);
QSINT QSgetNLPObjectiveData(int model, int* count, int* column, double* coef);
// ordered by row, -1 objective
QSINT QSgetQCData(int model, int* row, int* first, int* second, double* value);
QSINT QSgetVarType(int model, char* type);
// pointers into the two text buffers
QSINT QSgetNameData(int model, char* title, char* objective, char* rhs, char* range, char* bound, char** row,
                    char* rowText, char** column, char* columnText);
QSINT QSgetVariableNamej(int model, int column, char* name);
QSINT QSgetConstraintNamei(int model, int row, char* name);
QSINT QSgetConstraintDatai(int model, int row, char* type, char* nonlinear, double* rhs);
QSINT QSgetLPConstraintDatai(int model, int row, char* type, double* rhs, int* count, int* column,
                             double* coef);
// row -1 objective
QSINT QSgetQCDatai(int model, int row, int* count, int* first, int* second, double* value);
// the lists as loaded; begin[0] and length[0] are the objective, entry i + 1 is row i
QSINT QSgetInstruct(int model, int* sense, char* rowType, char* colType, int codeLength, int numbers,
                    int* colIndex, int* code, double* number, int* begin, int* length, double* lower,
                    double* upper);
QSINT QSgetConstraintProperty(int model, int row, int* property); // 0 = none
// there are no cones: ERR_INDEX
QSINT QSgetConeDatai(int model, int cone, char* type, int* count, int* column);
QSINT QSgetConeNamei(int model, int cone, char* name);
QSINT QSgetSemiContData(int model, int* count, int* column, double* lower, double* upper);
QSINT QSgetSETSData(int model, int* sets, int* members, char* type, int* cardinality, int* length, int* begin,
                    int* column);
// 1 block = no structure
QSINT QSgetBlockStructure(int model, int* blocks, int* rowBlock, int* colBlock, int* type);
// searches by PAR_BLOCKMETHOD; gives the orders, then their inverses; ERR_NOBLOCKS when none is found
QSINT QSdisplayBlockStructure(int model, int blocks, int* colOrder, int* rowOrder, int* colPlace,
                              int* rowPlace);
QSINT QSfindLtf(int model, int* colOrder, int* rowOrder, int* colPlace, int* rowPlace);

// Files. The line of a reader's error: QSgetFileError.
QSINT QSreadMPSFile(int model, const char* file, int format);
QSINT QSreadLPFile(int model, const char* file); // sections Minimize, Subject To, Bounds, General, End
QSINT QSreadMPIFile(int model, const char* file);
QSINT QSgetFileError(int model, int* line, char* text);
QSINT QSsetRemark(int model, const char* text);                // stands at the head of files that are written
QSINT QSwriteMPSFile(int model, const char* file, int format); // nonlinear model: ERR_FORMAT
QSINT QSwriteMPIFile(int model, const char* file);
QSINT QSwritePERSAFile(int model, const char* file); // plain algebraic text; linear models, else ERR_FORMAT
// stochastic models, in three files; ERR_FORMAT: SMPS for models that are not linear or have one stage
QSINT QSreadSMPSFile(int model, const char* core, const char* time, const char* stoc, int format);
QSINT QSreadSMPIFile(int model, const char* core, const char* time, const char* stoc);
QSINT QSwriteSMPSFile(int model, const char* core, const char* time, const char* stoc, int format);
QSINT QSwriteSMPIFile(int model, const char* core, const char* time, const char* stoc);

// Derived models
QSINT QSgetDualModel(int model, int dualModel);            // fills an empty model; column names = row names
QSINT QSgetDeteqModel(int model, int type, int* error);    // new handle; pass type 0
QSINT QSgetDeteqModelPtr(int model, int type, int* error); // the same
QSINT QSgetScenarioModel(int model, int scenario, int* error); // new handle
// where a linear row has random data: row -1 is the objective, column -1 the right-hand side or constant
QSINT QSgetRandomElements(int model, int* count, int* row, int* column);

// Stochastic programs
QSINT QSsetNumStages(int model, int stages);
QSINT QSloadVariableStages(int model, const int* stage); // -1 = find it
QSINT QSloadConstraintStages(int model, const int* stage);
QSINT QSgetVariableStages(int model, int* stage); // given or found
QSINT QSgetConstraintStages(int model, int* stage);
// one entry a random parameter, ended by -1
QSINT QSloadStocParData(int model, const int* stage, const double* value);
QSINT QSgetStocParData(int model, int* stage, double* value);
// row, column null; action 0 = replace
QSINT QSaddDiscreteBlocks(int model, int stage, int outcomes, const double* probability, const int* begin,
                          const int* row, const int* column, const int* parameter, const double* value,
                          int action);
// row, column -1; action 0
QSINT QSaddParamDistIndep(int model, int row, int column, int parameter, int distribution, int count,
                          const double* value, int action);
// ERR_CORRELATION when not positive semidefinite
QSINT QSloadCorrelationMatrix(int model, int size, int type, int count, const int* first, const int* second,
                              const double* value);
// sampled 0, type -1: as declared
QSINT QSgetCorrelationMatrix(int model, int sampled, int type, int* count, int* first, int* second,
                             double* value);
QSINT QSaddChanceConstraint(int model, int sense, int count, const int* row, double probability,
                            double weight);
QSINT QSgetChanceConstraint(int model, int set, int* sense, int* count, int* row, double* probability,
                            double* weight);
QSINT QSloadSampleSizes(int model, const int* size); // one a stage from 0, 0: the standard one, ended by -1
QSINT QSgetStocInfo(int model, int item, int index, void* value);
QSINT QSgetStocCCPInfo(int model, int item, int scenario, int set, void* value);
QSINT QSgetStocParOutcomes(int model, int scenario, double* outcome, double* probability);
QSINT QSgetScenarioPrimalSolution(int model, int scenario, double* x, double* objective);
QSINT QSgetScenarioDualSolution(int model, int scenario, double* dual);
QSINT QSgetScenarioReducedCost(int model, int scenario, double* reducedCost);
QSINT QSwriteScenarioSolutionFile(int model, int scenario, const char* file); // lines "name value"

// Services that need no model
QSINT QSsampCreate(int env, int distribution, int* error);             // new sampler handle
QSINT QSsampSetDistrParam(int sampler, int index, double value);       // a surplus parameter is ignored
QSINT QSsampEvalDistr(int sampler, int kind, double x, double* value); // 1 density, 2 distribution, 3 inverse
QSINT QSsampDelete(int* sampler);
// low = high: the data's range; *bins below 1 without arrays: returns the number it would take
QSINT QSgetHistogram(int any, int count, const double* value, const double* weight, double low, double high,
                     int* bins, int* frequency, double* share, double* cumulative, double* middle,
                     double* lower, double* upper);
QSINT QSdateSetBaseDate(int year, int month, int day);
// local time
QSINT QSdateToday(int* year, int* month, int* day, int* hour, int* minute, double* second, int* weekday);
// second date minus first
QSINT QSdateDiffSecs(int year1, int month1, int day1, int hour1, int minute1, double second1, int year2,
                     int month2, int day2, int hour2, int minute2, double second2, double* seconds);
// Monday = 0
QSINT QSdateYmdhms(double seconds, int year, int month, int day, int hour, int minute, double second,
                   int* outYear, int* outMonth, int* outDay, int* outHour, int* outMinute, double* outSecond,
                   int* outWeekday);
QSINT QSdateIsLeapYear(int year); // returns 1 or 0
}
#pragma GCC visibility pop
