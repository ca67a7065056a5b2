// ENGINESTATE: everything that the engine knows, with the work area that holds the bulk of its data. Every
// routine takes it as its first argument; there is no other mutable state.
//
// BLOCK fields are handles of blocks in the work area, reached through the accessors of blocks.h. What is
// numbered, is numbered from 1; element 0 of a fixed array is unused.
//
// How names are built:
//   H...      handle of a block             N..., NUM...  how many there are
//   ...START  where each one's entries begin, with one entry more than there are
//   ...CAP    for how many there is room
//   VAR...    variable                      ROW...        the objective or a constraint
//   RB...     read back from the solver's model
//   SP...     stochastic model              CCP...        its chance constraints
//   QS...     function of the solver library
//   ..._P     runs on several threads
// and of constants:
//   TK_   token of the model text           TC_   class of tokens
//   ST_   state of its grammar              MSG_  message
//   OP_   instruction of compiled code      SC_   instruction of the scalar code made from it
//   VS_   what is known of a variable       TAG_  kind of a value on the stack
// Names of routines stay as other programs know them. Where one misleads, its comment begins with what it
// does: GETVARBOUNDS, GETVARVALUE, GETVARATTRVALUE, SETSTOCPARAMS, SETSTATUSCLASS, WRITEWORDS.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/core/MEM.h"
#include "engine/core/blocks.h"
#include "engine/core/codes.h"
#include "engine/core/records.h"
#include "platform/cell.h"
#include "platform/numerics/large_pages.h"

inline constexpr double ENGINEINF = 1e307; // infinity

struct WORKBOOKS;    // datalinks/workbook_link.h
struct DATABASELINK; // datalinks/database_link.h
struct OPTIONSTATE;  // core/option_state.h

// The function of the user's library that computes @USER.
using MYUSERFUNCTION = void (*)(int* count, double* args, double* result);

// Memory.
struct MEMORYSTATE {
  int MEMTOTAL = 0;              // words of memory allowed
  int MEMFREE = 0;               // words free
  int MEMLOWFREE = 0;            // least MEMFREE so far
  int NHANDLES = 100000;         // blocks allowed
  int NFREEHANDLES = 0;          // blocks left
  int LOWFREEHANDLES = 0;        // least NFREEHANDLES so far
  int64_t WORDSMOVED = 0;        // by compactions and growing blocks
  int BLOCKSMOVED = 0;           // likewise
  int NCOMPACTS = 0;             // compactions
  WORKSPACE* WORKBASE = nullptr; // the work area
  int OUTERLOOPS = 0;            // parallel loops of the program around the engine that it is called from
  BLOCKTABLE table;
};

// Session, input and output.
struct IOSTATE {
  int TRACELEVEL = 0;                 // trace level
  std::string CMDLINE;                // current command or input line, upper case
  int CMDLEN = 0;                     // its last non-blank position
  int CMDPOS = 1;                     // its first unread position
  std::string ORIGLINE;               // the same line as typed
  int LINEWIDTH = LONGESTTEXT;        // longest line and text operand
  int INUNIT = 0;                     // current input unit
  int TERMUNIT = 0;                   // terminal unit
  int TAKEDEPTH = 0;                  // scripts being read
  int TAKEMAX = 10;                   // their limit
  int TAKESTACK[11] = {};             // their units
  bool INPUTENDED = false;            // the host has no more lines: questions answer nothing, QUIT follows
  std::string CURPROMPT = ": ";       // prompt of the next line
  std::string CMDPROMPT = ": ";       // prompt of commands
  std::string ASKPROMPT = "? ";       // prompt of questions and model text
  char COMMENTCHAR = '!';             // starts a comment
  bool BATCHMODE = false;             // after BAT: echo input, no page pause, the first error ends a script
  int DLGPROMPT = 0;                  // bit 0: ask in the host's dialog
  int OUTFILE = 0;                    // console unit
  int DIVERTFILE = 0;                 // current output unit; OUTFILE while nothing is diverted
  int DIVDEPTH = 0;                   // diversions in force
  int DIVMAX = 10;                    // their limit
  int DIVSAVED[12] = {};              // the DIVERTFILE before each, and before SHOWNOUTPUT
  int LINECOUNT = 0;                  // console lines since the page break
  int LISTED = 0;                     // lines on the terminal since the command began, -1: Ctrl-C, no more
  int OUTSUPPRESS = 0;                // 1 or more: write nothing
  bool CAPTUREFLAG = false;           // output is captured
  std::string CAPTUREBUF;             // captured output, CAPTUREFILL of CAPTURESIZE 4,096 characters
  bool STABILITYFLAG = true;          // a command is running
  std::vector<OPENFILE> OPENFILELIST; // open files by unit, at most 256
  std::vector<int> KEPTFILES;         // those that statements keep open
  std::string DBUID;                  // database user id, at most DBMAXLEN 127 characters
  std::string DBPWD;                  // database password; never shown or logged
  std::string CFGPATH;                // configuration file in use

  std::shared_ptr<WORKBOOKS> XLXCONTEXT; // workbooks that are open
  std::shared_ptr<DATABASELINK> HDBLINK; // database in use
};

// Text reader.
struct READERSTATE {
  std::string INPUTBUF;    // characters and line markers for the scanner
  int BUFFPTR = 0;         // characters of it consumed
  int TOKENSTART = 0;      // place of the last token in it
  int BUFFEND = 0;         // its last position in use
  int BUFFCAP = 3200;      // its capacity
  int CURLINE = 1;         // model line at BUFFPTR
  int TEXTPOS = 0;         // last model-text character taken
  int READERLINE = 0;      // model line that CHARREADER is in
  char QUOTESTATE = '\0';  // open quote of the model text
  char SUSPENDCHAR = '~';  // suspends an include file
  std::string INCLUDELINE; // current include line
  int INCLUDEPOS = 0;      // its characters taken
  int INCLUDE = 0;         // include file being read, 0 = the model text
  std::vector<INCLUDEFILE> INCLUDEFILES;
  int FAILURE = 0;           // message of the include file that failed: nothing is read behind it
  std::string FAILEDFILE;    // its name
  int NUMWARNCOUNT = 0;      // numbers cut to INF
  bool SYNTAXMODE = false;   // plain LP syntax
  bool ENDSROW = false;      // a number that comes now ends a row of it, or is a bound
  bool LPSYNTAXSEEN = false; // after the first switch to it
  bool DIGITNAMES = false;   // names may begin with a digit
};

// The text that the compiled and generated model and the solution belong to.
struct WORKEDTEXTS {
  BLOCK<char> COMPTEXT; // text last compiled
  int COMPTEXTLEN = 0;  // its length
  BLOCK<char> GENTEXT;  // text last generated
  int GENTEXTLEN = 0;   // its length
  size_t SAVEDTEXT = 0; // a hash of the text of the solution held
};
// Model text.
struct TEXTSTATE : WORKEDTEXTS {
  int NLINES = 0;                  // lines; 0 = no model
  BLOCK<int> LINESTART;            // first character of each line
  BLOCK<char> HCHARS;              // all characters, no line ends; with the two above it is the MODELTEXT
  std::string FOLDER;              // of the file that it was read from
  size_t READTEXT = 0;             // a hash of the text that the compiler has read last
  std::vector<SOURCEFILE> SOURCES; // files that it has read with it
  int MODELHIDDEN = 0;             // above 0: hidden (2 after HIDE)
  std::string HIDEPWD;             // that shows it again
  BLOCK<char> HTITLE;              // model title; data source when a link names none
  int TITLELEN = 0;                // its length
};

// Arrays with one entry a set, one more than there are sets: grown together (EACHFIELD).
struct SETARRAYS {
  BLOCK<int> SETPARSTART;           // start in PRIMPARENTS; the difference is the dimension, 0 = primitive
  BLOCK<int> SETDIRSTART;           // start in DIRPARENTS
  BLOCK<int> SETATTRSTART;          // first attribute; the difference is the attribute count
  BLOCK<int> SETCONDSTART;          // start in SETCONDCODE
  BLOCK<int> SETMEMBERCOUNT;        // members
  BLOCK<int> SETFIRSTMEMBER;        // first member's number in MEMBERNAMES
  BLOCK<int> SETVARSTART;           // first variable, member by member; 0 = none
  BLOCK<int> SETKIND;               // stored or all combinations; starts as -1
  BLOCK<int> SETDEFINED;            // 1: members known, -1: they are being computed
  BLOCK<BLOCK<int>> SETMEMBERS;     // stored tuples, one after another
  BLOCK<BLOCK<int>> PENDINGMEMBERS; // of members added late: their count, then their first variables
  BLOCK<int> HOBJBLOCKS;            // generation's blocks by set
};
struct SETTABLES {
  int NSETS = 0;                     // sets
  NAMES SETNAMES;                    // their names
  BLOCK<int> PRIMPARENTS;            // primitive set of each index
  int NPRIMPARENTS = 0;              // words in it
  BLOCK<int> DIRPARENTS;             // parents as written
  int NDIRPARENTS = 0;               // words in it
  BLOCK<int> SETCONDCODE;            // code of the membership conditions
  std::vector<SETHASHINDEX> SETHASH; // finds a tuple's number
  std::vector<MEMBERINDEX> MEMBERINDEXES;
  std::array<int, 4> SETHASHSTATS{};   // collisions, lookups, rehashes
  int NPENDING = 0;                    // members in PENDINGMEMBERS; above 0: repack
  int NATTRS = 0;                      // attributes
  NAMES ATTRNAMES;                     // their names
  BLOCK<int> ATTRSET;                  // set of an attribute
  NAMES MEMBERNAMES;                   // members of all primitive sets
  int NMEMBERNAMES = 0;                // their count
  std::map<int, NAMEPLACES> SETPLACES; // of the names of sets that were read
  NAMES SCALARNAMES;                   // scalar variables; their numbers are variable numbers
  NAMES ROWNAMES;                      // named constraints
  int NROWNAMES = 0;                   // their count
  BLOCK<int> ROWNAMEDIM;               // indices of a named constraint
  std::map<int, INDEXSETS> ROWSETS;    // what they run over, where there are any
  std::map<int, int> ROWLOOPS;         // the set of the only loop around them
  std::vector<INDEXVAR> INDEXVARS;     // index variables in scope
  int NINDEXVARS = 0;                  // their count, at most 48
  int SETCAP = 0;
};
// Sets, attributes and names.
struct SETSTATE : SETTABLES, SETARRAYS {};

// Compiled program.
struct PROGRAMSTATE {
  BLOCK<int> INSTRLIST;           // instruction words; a section run puts HSECTIONCODE in its place
  int NUMINS = 0;                 // words in use
  int LASTLINE = 0;               // line of the last LINEMARK written
  int NUMEXP = 0;                 // expressions
  BLOCK<int> EXPRSTART;           // first word; the sign is the analyser's to-do mark
  BLOCK<int> EXPRSAFE;            // 1: may run on any thread
  BLOCK<int> HSECTIONCODE;        // code of procedures
  int SECTCODELEN = 0;            // words in it
  BLOCK<int> SECTSTART;           // start of each
  int PROCCOUNT = 0;              // procedures
  int SECTDEPTH = 0;              // procedures that are running
  NAMES PROCNAMES;                // their names
  int SUBMODELCOUNT = 0;          // submodels
  NAMES SUBMODELNAMES;            // their names
  BLOCK<int> SUBMODELRANGES;      // first and last expression of each
  BLOCK<BLOCK<int>> SUBMODELSETS; // sets used: entry 1 the main model, s + 1 submodel s; word k holds k or 0
  BLOCK<int> SUBMODELSETN;        // words in each entry
  int NEXTREFS = 0;               // references to things outside the text
  std::map<int, NAMEDOBJECTS> NAMED; // by submodel, as far as anybody has asked: see NAMEDBY
  std::set<int> ASSIGNED;            // attributes that CALC gives values
  std::set<int> SOLVED;              // submodels that CALC has solved, 0: what stands outside of them
  std::vector<LATESTATEMENT> LATE;   // statements that came too late for that
  TEXTMARK STATEMENT;                // the one being compiled, once there are SOLVED
  bool RANQUIETLY = false;           // CALC sections have let nothing out
  bool UNASKED = false;              // values that the text leaves open have not been asked for
  int NOUTFUNCS = 0;                 // output functions in the statement
  int INSTRCAP = 0;
  std::vector<POSDMATRIX> POSDMATRICES; // @POSD declarations
};

// Arrays with one entry a variable: sized, grown and moved together (EACHFIELD).
struct VARIABLEARRAYS {
  BLOCK<double> VARPOINT;   // of data the value, not a number: missing; else where the solver was last.
                            // Starts as VARUNSET. Whoever wants values asks READVALUE
  BLOCK<double> VARREDCOST; // reduced cost
  BLOCK<double> VARLOWER;   // lower bound
  BLOCK<double> VARUPPER;   // upper bound; lower 0 with upper -ENGINEINF = free; starts as ENGINEINF
  BLOCK<int> VARSTATE;      // state
  BLOCK<int> VARLEVEL;      // analyser pass that fixed it, 0 for DATA; starts as HUGECOUNT
  BLOCK<int> VARINTFLAG;    // 1: integer
  BLOCK<char> VARANSWER;    // whether the point is a value: an ANSWER
};
// The same, but only in a stochastic model.
struct VARIABLESTAGES {
  BLOCK<int> VARSTAGE;    // stage s; random variable -(s+1); starts as HUGECOUNT
  BLOCK<int> SPRVDIST;    // random variable: number in SPINSTANCES, 0 = none yet
  BLOCK<int> VARSTAGESET; // 1: stage given by the model
};
// What a generation finds out about variables; released with the generated model.
struct GENERATEDLISTS {
  BLOCK<int> HFIXVARS;                // variable at each position: fixed, explicit, random, parameters
  BLOCK<int> HVARPOS;                 // its inverse
  int NPOSD = 0;                      // semidefinite matrices in this model
  std::vector<int> HPOSDLIST;         // their attributes
  std::vector<int> POSDROW;           // the first constraint of each
  BLOCK<char> HPOSDVAR;               // 1: variable of one
  std::vector<PRIORITY> PRIORITYLIST; // variable, priority
  int NSEMICONT = 0;                  // semicontinuous variables
  BLOCK<int> HSEMIVARS;               // they
  BLOCK<double> HSEMILB;              // their lower bounds
  BLOCK<double> HSEMIUB;              // their upper bounds
  int NSOSSETS = 0;                   // SOS and cardinality sets
  NAMES SOSNAMES;                     // their names
  BLOCK<int> SOSTYPE;                 // 1, 2, 3 or 4 = @CARD
  BLOCK<char> SOSTYPECHAR;            // the same as a byte
  BLOCK<int> SOSCARD;                 // cardinality; starts as -1
  int NSOSMEMBERS = 0;                // memberships
  BLOCK<int> SOSMEMBERVAR;            // variable of each
  BLOCK<int> SOSMEMBERSET;            // its set
  BLOCK<int> SOSMEMBERCOL;            // its column, from 0
  BLOCK<int> SOSBEGIN;                // first column of each set, from 0
  int SOSCAP = 0;
  int SOSMEMBERCAP = 0;
};
struct VARIABLECOUNTS {
  int NUMVAR = 0;         // variables of the model
  int NSCALARVARS = 0;    // scalar variables, 1 to this
  int NTOPVARS = 0;       // attribute elements, at the end of the arrays until SLIDEVECTORS
  int NVARCAP = 0;        // length of the per-variable arrays
  BLOCK<int> DATAPROMPTS; // variables with "?" data to ask for
  int NDATAPROMPTS = 0;   // their count
  BLOCK<int> INITPROMPTS; // variables with "?" starting values
  int NINITPROMPTS = 0;   // their count
};
// Variables.
struct VARIABLESTATE : VARIABLECOUNTS, VARIABLEARRAYS, VARIABLESTAGES, GENERATEDLISTS {};

// Arrays with one entry a row, one more than there are rows.
struct ROWARRAYS {
  BLOCK<int> NRTYPE;         // row kind
  BLOCK<int> HROWCODE;       // first word to run
  BLOCK<int> ROWNAMENO;      // number in ROWNAMES, 0 = unnamed
  BLOCK<int> HROWFRAMESTART; // start of each row's words in HROWFRAMES
  BLOCK<int> HROWVARSTART;   // start of each row's words in HROWVARS
  BLOCK<int> HEQNVARS;       // variables of an equality, else 0
  BLOCK<int> HROWPERM;       // row at each position, fixing rows first
  BLOCK<int> HROWPOS;        // its inverse
};
// The same, but only in a stochastic model.
struct ROWSTAGES {
  BLOCK<int> ROWSTAGE;    // stage; starts as HUGECOUNT
  BLOCK<int> ROWSTAGESET; // 1: given by the model
  BLOCK<int> HROWCHANCE;  // 1: holds random variables
};
struct ROWLISTS {
  int NUMCON = 0;        // rows generated
  int OBJROW = 0;        // objective's row, 0 = none
  BLOCK<int> HROWFRAMES; // loop indices of all rows; a named row has its n sets first
  int NFRAMEWORDS = 0;   // words in it
  BLOCK<int> HROWVARS;   // variables of all rows
  int NROWVARWORDS = 0;  // words in it
  int NREFERENCES = 0;   // how often the rows name a variable
  BLOCK<int> ROWBLOCK;   // block of @BLOCKROW by row, while there are such declarations
  int NROWVALUE = 0;     // they
  int ENTRYCURSOR = 0;   // last row that FINDOBJREFENTRY found
  int ROWCAP = 0;
  int FRAMECAP = 0;
  int ROWVARCAP = 0;
};
// Rows.
struct ROWSTATE : ROWLISTS, ROWARRAYS, ROWSTAGES {};

// Generated model and solver columns.
struct GENERATEDSTATE {
  int LINEARISATION = 0; // how the model is to be linearised, as CALC may have chosen
  bool LINEARISED = false;
  int QSENV = 0;         // solver library's environment
  int QSMODEL = 0;       // its current model
  int NFIXED = 0;        // fixed variables, and rows that fix them
  int NEXPVARS = 0;      // explicit variables: the columns
  int NPARAMS = 0;       // variables whose value is data
  int NRANDPARAMS = 0;   // random variables, between the two
  int NDUMMY = 0;        // 1: placeholder constraint (first) and column (last) added (numbering.h)
  int NPOSDROWS = 0;     // rows that @POSD added
  int NROWS = 0;         // constraints + 1
  int NVARS = 0;         // columns of the library's model
  int NINTVARS = 0;      // integer ones
  int NNZ = 0;           // nonzeros
  int NNLNZ = 0;         // nonlinear nonzeros
  int NQNZ = 0;          // quadratic nonzeros
  int NNONLIN = 0;       // nonlinear rows
  int NNLVARS = 0;       // nonlinear variables
  int MODELCLASS = 0;    // MODEL_LINEAR ...; 0: not known
  int GENCOLWIDTH = 0;   // width of a generated column name
  int GENROWWIDTH = 0;   // of a generated row name
  BLOCK<double> RBCOEF;  // matrix by columns, as read back; it and the next two are READBACK 1 to 3
  BLOCK<int> RBROW;      // row of each entry, negative = nonlinear
  BLOCK<int> RBCOLSTART; // start of each column
  BLOCK<double> RBOBJ;   // objective coefficients
  BLOCK<double> RBRHS;   // right-hand sides; 1 = objective constant
  BLOCK<int> RBROWTYPE;  // 1 <=, -1 >=, 0 other; element 1: 1 MIN, -1 MAX
  BLOCK<double> RBLOWER; // lower bounds
  BLOCK<double> RBUPPER; // upper less lower where finite
  BLOCK<int> RBROWNL;    // not 0: nonlinear row
  BLOCK<int> RBVARNL;    // 1: nonlinear column
};

// Scalar store.
struct SCALARSTATE {
  LARGELIST<int> SCALARINS;      // scalar instruction words of all rows
  int NSCALARINS = 0;            // their count
  LARGELIST<double> SCALARCONST; // their constants
  int NSCALARCONST = 0;          // their count
  int OBJSENSE = 0;              // 1 minimise, -1 maximise
  int OBJINSSTART = 0;           // objective's words, from 0
  int OBJINSLEN = 0;             // their count
  LARGELIST<int> ROWINSSTART;    // a constraint's words, from 0
  LARGELIST<int> ROWINSLEN;      // their count
  std::vector<char> ROWTYPECHAR; // L, G or E
  std::vector<char> VARTYPECHAR; // column: C, I or B
  LARGELIST<double> COLLOWER;    // column's lower bound
  LARGELIST<double> COLUPPER;    // column's upper bound
  int NSCALARINT = 0;            // integer columns, binary ones included
  int NSCALARBIN = 0;            // binary columns
  int NROWPROPS = 0;             // convex and concave rows
  std::vector<int> ROWPROPROW;   // they
  std::vector<int> ROWPROPCODE;  // 1 or 2 for each
};

// The solution of the generated model; released with it.
struct SOLUTIONARRAYS {
  bool SOLVALID = false;     // a solution is held
  bool DUALSVALID = false;   // with dual values
  BLOCK<double> ROWSLACKVAL; // slack by row; the objective's value
  BLOCK<double> ROWDUAL;     // dual price by row
  BLOCK<double> HOBJINC;     // allowable increase of objective coefficients
  BLOCK<double> HOBJDEC;     // decrease
  BLOCK<double> HRHSINC;     // allowable increase of right-hand sides
  BLOCK<double> HRHSDEC;     // decrease
};
struct SOLVINGSTATE {
  int SOLSTATUS = 12;                        // solution status
  double OBJVALUE = -ENGINEINF;              // objective value
  double INFEASVALUE = -ENGINEINF;           // infeasibility
  double OBJBOUND = -ENGINEINF;              // bound
  int SOLVERKIND = 0;                        // solver used
  bool CONVEXFLAG = false;                   // convex quadratic
  int MSBESTSTEP = 0;                        // multistart step of the best solution
  std::vector<STOREDSOLUTION> MULTISOLSTORE; // K-best solutions
  int NEXTBEST = 0;                          // their count
};
// The run that goes on.
struct RUNSTATE {
  int SOLVEDEPTH = 0;         // nested SOLVER calls
  bool LOOKING = false;       // it only shows or exports: CALC sections let nothing out
  bool ASKSNOTHING = false;   // values that the text leaves open stay so
  bool SHOWSROWS = false;     // as they are written: they aren't linearised
  int OWNSOLVES = 0;          // solves run by the model's own statements
  int OWNDISPLAYS = 0;        // submodels that they show or write, without solving
  std::vector<int> SUBMODELS; // that are being solved; none: what stands outside of them
  int ANSWERS = 0;            // solves that have found an answer
  bool WITHHELD = false;      // some output was left out or could not be written
  bool BROKENOFF = false;     // a CALC section has not come to its end
};
// Solutions and solving.
struct SOLUTIONSTATE : RUNSTATE, SOLVINGSTATE, SOLUTIONARRAYS {};

// Stochastic model.
struct STOCHASTICSTATE {
  int SPMODE = -1;                       // last stage; -1 = ordinary model
  std::map<int, int> SPSAMPSIZES;        // sample size by stage, where the model gives one
  std::vector<SPDISTRIBUTION> SPDISTS;   // distributions and tables of outcomes
  std::vector<SPINSTANCE> SPINSTANCES;   // which of them the random variables follow
  std::vector<SPCORRELATION> SPCORRLIST; // between random variables
  int SPCORRMETHOD = 0;                  // 0 none, 1 Pearson, 2 Kendall, 3 Spearman
  std::vector<CHANCESET> CCPSETS;        // chance-constraint sets
  int NSCENARIOS = -1;                   // scenarios
  std::vector<SCENARIO> SCENARIOSTORE;   // their solutions
  int SCENARIOLOADED = 0;                // the one that stands in the solution arrays
  int INFEASSCEN = -1;                   // infeasible scenario
  double SPEV = -ENGINEINF;              // expected value
  double SPEVPI = -ENGINEINF;            // value of perfect information
  double SPWS = -ENGINEINF;              // wait-and-see objective
  double SPEM = -ENGINEINF;              // objective of the mean-outcome policy
  double SPEVMU = -ENGINEINF;            // value of modelling uncertainty
  int DETEQNVARS = 0;                    // deterministic equivalent: variables
  int DETEQNNLVARS = 0;                  // nonlinear variables
  int DETEQNINTVARS = 0;                 // integer variables
  int DETEQNCONS = 0;                    // constraints
  int DETEQNNLCONS = 0;                  // nonlinear constraints
  int DETEQNNZ = 0;                      // nonzeros
  int DETEQNNLNZ = 0;                    // nonlinear nonzeros
};

// Output operations, links, object view.
struct OUTPUTSTATE {
  BLOCK<int> HOUTOPCODE;       // records of the output operations
  int OUTOPCODELEN = 0;        // words in it
  BLOCK<int> HOUTOPEND;        // last word of each
  int NOUTOPS = 0;             // their count
  BLOCK<char> OUTTEXTS;        // text literals of the records, each with a NUL
  int OUTTEXTLEN = 0;          // characters in it
  BLOCK<int> OUTEXPRCODE;      // code of @WRITE and @WRITEFOR outputs
  BLOCK<int> OUTEXPRSTART;     // start of each
  int NOUTEXPRS = 0;           // their number
  std::vector<size_t> WRITTEN; // a hash of what each operation has written in this run, 0 = nothing
  std::vector<OBJVIEWENTRY> OBJVWENTRIES; // outline of the model
};

// Figures of the last solve.
struct SOLVEFIGURES {
  int PROGSTATUS = QS_NONE;       // i0 solution status
  int ITERATIONS = 0;             // i3 iterations
  int EXTSTEPS = -1;              // i4 steps, -1 = none
  int PROGACTIVE = -1;            // i11 active nodes
  double PROGINFEAS = -ENGINEINF; // d0 infeasibility
  double PROGOBJ = -ENGINEINF;    // d1 objective
  double PROGBOUND = -ENGINEINF;  // d2 bound
  double PROGBEST = -ENGINEINF;   // d3 best objective
};
// Progress and interrupts.
struct PROGRESSSTATE : SOLVEFIGURES {
  int STOPREQUEST = 0;                 // i5 the host's interrupt flag
  std::atomic<bool> SOLVESTOP = false; // solver threads stop
  int WRITELIMIT = 0;            // seconds to wait for who reads a pipe, while results are written; 0: any
  double LASTPOLL = 0;           // when the host was last asked for interrupts
  std::atomic<int> INTLATCH = 0; // why work stops
};

// Errors.
struct ERRORSTATE {
  int ERRARG[6] = {};       // integer arguments; IMPORTERRCOUNT and LINKMSGCOUNT begin at 2
  double ERRVALUE[6] = {};  // real arguments
  std::string ERRTEXT;      // text argument
  std::string MSGBUF;       // message buffer: file or function name
  int ERRLINE = 0;          // model line in work, set by LINEMARK
  bool ERRSEEN = false;     // messages show the model line ERRLINE
  bool ERRPOSKNOWN = false; // messages show the place ERRARG(1) in INPUTBUF
  int LASTERROR = 0;        // last error number
  int AWAITED = -1;         // message that is not told but acted on; -1 when it has come
  int ONCEMSGCOUNT = 0;     // messages 73, 90, 109, 172 raised
  bool FAILED = false;      // an error came, no mere answer or remark, since the command began
};

struct RUNCLOCK {
  double RUNSTART = 0; // run clock
  double RUNEND = 0;   // -1 while it runs
  double RUNTIME = 0;  // seconds, -1 while it runs
};
// Host, user function, clock.
struct HOSTSTATE : RUNCLOCK {
  int HOSTMODE = 13;                 // kind of host
  void* GUICONTEXT = nullptr;        // handed back with host calls
  bool WORKING = false;              // on the model, which host calls may only read
  bool GUISESSION = false;           // the window program
  bool ATTENDED = false;             // commands are typed at a terminal
  void* MYUSERLIB = nullptr;         // user function library
  MYUSERFUNCTION MYUSERFN = nullptr; // its function
  bool USERANSWERED = false;         // @USER has an answer
  double USERANSWER = 0;             // the answer
  bool SOLVERLOGON = false;          // write a solver log
  std::string SOLVERLOGNAME;         // its file
  int SOLVERLOGUNIT = 0;             // the file while a run writes it
  bool PARAMFILEON = false;          // write solver parameters
  std::string PARAMFILENAME;         // their file
  int SESSIONSTARTDAY = 0;           // start of the session
  double SESSIONSTARTSECS = 0;       // the same, seconds of the day
};

// A model with all that is made of it, in its work area. Another one may take its place for a while.
struct MODELSTATE {
  MEMORYSTATE memory;
  TEXTSTATE text;
  SETSTATE sets;
  PROGRAMSTATE program;
  VARIABLESTATE vars;
  ROWSTATE rows;
  GENERATEDSTATE gen;
  SCALARSTATE scalar;
  SOLUTIONSTATE solution;
  STOCHASTICSTATE stoch;
  OUTPUTSTATE output;
};

// The whole state of one engine.
struct ENGINESTATE : MODELSTATE {
  ENGINESTATE();
  ~ENGINESTATE();
  ENGINESTATE(const ENGINESTATE&) = delete;

  IOSTATE io;
  READERSTATE reader;
  OPTIONSTATE& options; // in a header of their own: a new one concerns only those that use them
  PROGRESSSTATE progress;
  ERRORSTATE errors;
  HOSTSTATE host;
};
