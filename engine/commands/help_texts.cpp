/*
 * Holds the wording that HELP prints, as constants without any logic. PRINTHELP writes GENERALHELP
 * when no command is named and otherwise one entry of HELPTOPICS; for SET, setHelp writes
 * SETHELPHEAD, one row for each option that has a description, and then SETHELPTAIL. The texts are
 * raw strings, so their line breaks, blanks and quotes reach the output just as they stand here,
 * and writeLines splits them only at the line breaks. What they say about commands, files and
 * options is tied to the code by nothing but care: a change of behaviour needs a change of the
 * text too.
 */
#include "engine/commands/help_texts.h"

// The line break right after the opening parenthesis is wanted: PRINTHELP writes a blank line
// before a topic but not before this text, so the text brings its own. The break before the
// closing parenthesis gives a blank line at the end as well, to which PRINTHELP adds one more.
// Lines start with one blank, as in the topics, which sets the help off from the edge of the
// screen.
const std::string_view GENERALHELP = R"(
 TALMO solves  mathematical  models entered in  natural form.
 TALMO's solvers can handle both linear and nonlinear models,
 as well as integer variables.

 To  learn  the  available  commands type "COMMANDS".  To get
 help for a particular command, type "HELP name" where "name"
 is  the  command   name.   For  more  help  on   entering  a
 formulation, type "HELP MODEL".

 The manual begins with README.md in docs/manual or, of an
 installed TALMO, in share/doc/talmo/manual.
)";

// Starts directly with its title, because PRINTHELP has already written the blank line above it.
// It must not end in a line break, or a blank line would part the ruler from the first option. The
// column titles are aligned by hand with the format string in setHelp: "Index" ends where the
// six-digit number ends, "Name" starts three blanks later, "Value" ends with the 14 columns of the
// value, and "Description" starts three blanks after that. Change the two together.
const std::string_view SETHELPHEAD = R"( SET command:

 Type:

    SET <tolerance-index> <new-value>

 or,

    SET <tolerance-name> <new-value>

 The  tolerances used by TALMO can be overridden.  Those that
 are available are listed below, with their current  settings
 and a brief description.
 Please see the manual for additional details: options.md.

 Tolerance:
  Index   Name           Value   Description
 ----------------------------------------------------------------------------)";

// The leading line break parts this text from the last option or, when an option is marked as
// changed, from the note about the asterisk. There is none at the end, since PRINTHELP closes with
// a blank line. The file name given here is the same as FILENAME in configuration_file.cpp and
// does not follow it by itself.
const std::string_view SETHELPTAIL = R"(
 All tolerances may be  returned to their  default values  by
 typing:

    SET DEFAULT

 To determine a tolerance's current value,  omit the value in
 the SET command by typing the following:

    SET <tolerance-name>

 or,

    SET <tolerance-index>

 The  FREEZE  command saves the current tolerance values in a
 file,  TALMO.CNF,  in the current folder.  They hold for the
 models in this folder from the next start on.  MXMEMB counts
 only then.)";

// The first string of an entry holds the command words that share the text, parted by single
// blanks and spelled as in CMDTABLE: "MIN MAX" serves two commands, and GEN does not find the
// entry for GENL. A word that stands in two entries shows only the earlier one, and a command
// without an entry gets the line that no help is available. A text starts right behind the
// parenthesis and ends without a line break, as PRINTHELP adds the blank lines. Where a text
// contains a parenthesis followed by a quote, as after "QSreadMPIFile(", it needs the delimiter
// TEXT, because that pair would end a plain raw string.
const HELPTOPIC HELPTOPICS[] = {
    {"MODEL", R"( MODEL command:

 Starts  input of a model from the keyboard.  Each constraint
 ends with a semicolon.  Constraints may be  entered  in  any
 order, and the objective is of the form:

    "MIN = expression" or "MAX = expression". 

 The end of a model is signified with the word "END".

 Other useful symbols are:

    Relation   Order   Infix
       >         (       +
       <         )       -
       =                 /
                         *
                         ^

    Charting:
     @CHART( 'NAMES', 'TYPE', 'TITLE', 'LEGEND', 'LABELS', BINS)
     @CHARTBAR( 'TITLE', 'X', 'Y', 'LEGEND1', ATTR1[, ...])
     @CHARTBUBBLE( 'TITLE', 'X', 'Y', 'LEGEND', X, Y, SIZE)
     @CHARTCONTOUR( 'TITLE', 'X', 'Y', 'LEGEND', X, Y, Z)
     @CHARTCURVE( 'TITLE', 'X', 'Y', 'LEGEND1', X1, Y1[, ...])
     @CHARTHISTO( 'TITLE', 'X', 'Y', 'LEGEND', BINS, ATTR)
     @CHARTLINE( 'TITLE', 'X', 'Y', 'LEGEND1', ATTR1[, ...])
     @CHARTNETARC( 'TITLE', 'X', 'Y', 'LEGEND1', X1, Y1, X2, Y2[, ...])
     @CHARTNETNODE( 'TITLE', 'X', 'Y', 'LEGEND1', X, Y, I, J[, ...])
     @CHARTPCONTOUR( 'TITLE', 'X', 'Y', 'Z', PROC, X, XL, XU, Y, YL, YU, 'LEGEND', Z)
     @CHARTPCURVE( 'TITLE', 'X', 'Y', PROC, X, XL, XU, 'LEGEND1', Y1[, ...])
     @CHARTPIE( 'TITLE', 'LEGEND', ATTR)
     @CHARTPSURFACE( 'TITLE', 'X', 'Y', 'Z', PROC, X, XL, XU, Y, YL, YU, 'LEGEND', Z)
     @CHARTRADAR( 'TITLE', 'LEGEND1', ATTR1[, ...])
     @CHARTSCATTER( 'TITLE', 'X', 'Y', 'LEGEND1', X1, Y1[, ...])
     @CHARTSURFACE( 'TITLE', 'X', 'Y', 'Z', 'LEGEND', X, Y, Z)

    Date, Time and Calendar:
     @YMD2STM( YR, MO, DA, HR, MN, SC)
     @STMNOW()
     @STM2YR( SCALAR_TIME)
     @STM2MON( SCALAR_TIME)
     @STM2DAY( SCALAR_TIME)
     @STM2HR( SCALAR_TIME)
     @STM2MIN( SCALAR_TIME)
     @STM2SEC( SCALAR_TIME)
     @STM2DWK( SCALAR_TIME)
     @TIME()

    Distributions:
     @PBETACDF( A, B, X)
     @PBETAINV( A, B, X)
     @PBETAPDF( A, B, X)
     @PBTBNCDF( N, ALPHA, BETA, X)
     @PBTBNINV( N, ALPHA, BETA, X)
     @PBTBNPDF( N, ALPHA, BETA, X)
     @PBINOCDF( N, P, X)
     @PBINOINV( N, P, X)
     @PBINOPDF( N, P, X)
     @PCACYCDF( LOC, SCALE, X)
     @PCACYINV( LOC, SCALE, X)
     @PCACYPDF( LOC, SCALE, X)
     @PCHISCDF( DF, X)
     @PCHISINV( DF, X)
     @PCHISPDF( DF, X)
     @PEXPOCDF( LAMDA, X)
     @PEXPOINV( LAMDA, X)
     @PEXPOPDF( LAMDA, X)
     @PFDSTCDF( DF1, DF2, X)
     @PFDSTINV( DF1, DF2, X)
     @PFDSTPDF( DF1, DF2, X)
     @PGAMMCDF( SCALE, SHAPE, X)
     @PGAMMINV( SCALE, SHAPE, X)
     @PGAMMPDF( SCALE, SHAPE, X)
     @PGEOMCDF( P, X)
     @PGEOMINV( P, X)
     @PGEOMPDF( P, X)
     @PGMBLCDF( LOC, SCALE, X)
     @PGMBLINV( LOC, SCALE, X)
     @PGMBLPDF( LOC, SCALE, X)
     @PHYPGCDF( N, NDEF, K, X)
     @PHYPGINV( N, NDEF, K, X)
     @PHYPGPDF( N, NDEF, K, X)
     @PLAPLCDF( LOC, SCALE, X)
     @PLAPLINV( LOC, SCALE, X)
     @PLAPLPDF( LOC, SCALE, X)
     @PLGSTCDF( LOC, SCALE, X)
     @PLGSTINV( LOC, SCALE, X)
     @PLGSTPDF( LOC, SCALE, X)
     @PLOGNCDF( MU, SIGMA, X)
     @PLOGNINV( MU, SIGMA, X)
     @PLOGNPDF( MU, SIGMA, X)
     @PLOGRCDF( P, X)
     @PLOGRINV( P, X)
     @PLOGRPDF( P, X)
     @PNEGBCDF( R, P, X)
     @PNEGBINV( R, P, X)
     @PNEGBPDF( R, P, X)
     @PNORMCDF( MU, SIGMA, X)
     @PNORMINV( MU, SIGMA, X)
     @PNORMPDF( MU, SIGMA, X)
     @PPOISCDF( LAMBDA, X)
     @PPOISINV( LAMBDA, X)
     @PPOISPDF( LAMBDA, X)
     @PPRTOCDF( SCALE, SHAPE, X)
     @PPRTOINV( SCALE, SHAPE, X)
     @PPRTOPDF( SCALE, SHAPE, X)
     @PSMSTCDF( ALPHA, X)
     @PSMSTINV( ALPHA, X)
     @PSMSTPDF( ALPHA, X)
     @PSTUTCDF( DF, X)
     @PSTUTINV( DF, X)
     @PSTUTPDF( DF, X)
     @PTRIACDF( LOW, HIGH, MODE, X)
     @PTRIAINV( LOW, HIGH, MODE, X)
     @PTRIAPDF( LOW, HIGH, MODE, X)
     @PUNIFCDF( LOW, HIGH, X)
     @PUNIFINV( LOW, HIGH, X)
     @PUNIFPDF( LOW, HIGH, X)
     @PWEIBCDF( SCALE, SHAPE, X)
     @PWEIBINV( SCALE, SHAPE, X)
     @PWEIBPDF( SCALE, SHAPE, X)

    External Files:
     @FILE( 'FILE')
     @ODBC( 'DATASOURCE', 'TABLE', 'COL1'[, ..., 'COLN'])
     @OLE( 'XLSFILE', 'RANGE1'[, ..., 'RANGEN'])
     @POINTER( N)
     @TEXT( 'FILE')

    Financial:
     @FPA( I, N)
     @FPL( I, N)

    Mathematical:
     @ABS( X)
     @EXP( X)
     @FLOOR( X)
     @INT( X)
     @INTEGRAL( PROC, X, XL, XU, Y)
     @LGM( X)
     @LOG( X)
     @LOG10( X)
     @LOGB( X, B)
     @MOD( XN, XD)
     @POSD( X)
     @POW( X, Y)
     @ROUND( X, NDIG)
     @ROUNDDOWN( X, NDIG)
     @ROUNDUP( X, NDIG)
     @SIGN( X)
     @SMAX( X1, ..., XN)
     @SMIN( X1, ..., XN)
     @SQR( X)
     @SQRT( X)

    Probability:
     @EXPOINV( P, MEAN)
     @MULTINV( P, P1, ..., PN, V1, ..., VN)
     @NORMINV( P, MU, SIGMA)
     @NORMSDENS( X)
     @NORMSINV( P)
     @PBN( P, N, X)
     @PCX( N, X)
     @PEB( ARRIVAL, SERVERS)
     @PEL( ARRIVAL, SERVERS)
     @PFD( N, D, X)
     @PFS( ARRIVAL, SERVERS, C)
     @PHG( N, D, K, X)
     @PPL( ARRIVAL, X)
     @PPS( M, X)
     @PSL( Z)
     @PSN( X)
     @PTD( N, X)
     @QRAND( SEED)
     @RAND( SEED)
     @TRIAINV( P, LOW, MODE, HIGH)
     @UNIFINV( P, LOW, HIGH)

    Programming:
     @APISET( N, 'INT|DOUBLE', V)
     @BREAK()
     @DEBUG( SUBMOD)
     @DIVERT( 'FILE')
     @ELSE
     @GEN( SUBMOD)
     @GENDUAL( SUBMOD)
     @GENSCENE( N, SUBMOD)
     @GENXDET( SUBMOD)
     @IFC( COND: EXP BLOCK)
     @OKBOX( 'TEXT')
     @PAUSE( 'TEXT')
     @PIC( SUBMOD)
     @RELEASE( X)
     @SET( PARAM, VAL)
     @SMPI( 'FILE', SUBMOD)
     @SMPS( 'FILE', SUBMOD)
     @SOLU( 0/1, VAR/ROW, 'HEAD')
     @SOLVE( SUBMOD)
     @STATS( SUBMOD)
     @STOP( 'TEXT')
     @WHILE( COND: EXP BLOCK)

    Report:
     @CLASS( VAR|ROW)
     @DUAL( VAR|ROW[, ...])
     @FORMAT( X, 'FRMT-STR')
     @ITERS()
     @NAME( VAR|ROW)
     @NEWLINE( N)
     @NONZ( VAR|ROW)
     @OBJBND()
     @RANGED( VAR|ROW[, ...])
     @RANGEU( VAR|ROW[, ...])
     @STATUS()
     @STRLEN( STRING)
     @TABLE( ATTR/SET)
     @TYPE( VAR|ROW)
     @WRITE( OBJ1[, ..., OBJN])
     @WRITEFOR( SET [| COND]: OBJ1[, ..., OBJN])

    Set Handling:
     @IN( SET, MEMBER)
     @INDEX( PRIMSET, MEMBER)
     @INSERT( DERIVEDSET, MEMBER)
     @SIZE( SET)
     @WRAP( INDEX, SETSIZE)

    Set Looping:
     @FOR( SET | COND: EXP)
     @MAX( SET | COND: EXP)
     @MIN( SET | COND: EXP)
     @PROD( SET | COND: EXP)
     @SUM( SET | COND: EXP)

    Stochastic:
     @SPSTGRNDV( STAGE, RNDV)
     @SPSTGROW( STAGE, ROW)
     @SPSTGVAR( STAGE, VAR)
          ---
     @SPDISTBETA( A, B, RNDV)
     @SPDISTBINO( N, P, RNDV)
     @SPDISTBTBN( N, ALPHA, BETA, RNDV)
     @SPDISTCACY( LOC, SCALE, RNDV)
     @SPDISTCHIS( DF, RNDV)
     @SPDISTEXPO( LAMDA, RNDV)
     @SPDISTFDST( DF1, DF2, RNDV)
     @SPDISTGAMM( SCALE, SHAPE, RNDV)
     @SPDISTGEOM( P, RNDV)
     @SPDISTGMBL( LOC, SCALE, RNDV)
     @SPDISTHYPG( N, NDEF, K, RNDV)
     @SPDISTLAPL( LOC, SCALE, RNDV)
     @SPDISTLGST( LOC, SCALE, RNDV)
     @SPDISTLOGN( MU, SIGMA, RNDV)
     @SPDISTLOGR( P, RNDV)
     @SPDISTNEGB( R, P, RNDV)
     @SPDISTNORM( MU, SIGMA, RNDV)
     @SPDISTPOIS( LAMBDA, RNDV)
     @SPDISTPRTO( SCALE, SHAPE, RNDV)
     @SPDISTSMST( ALPHA, RNDV)
     @SPDISTSTUT( DF, RNDV)
     @SPDISTTRIA( LOW, HIGH, MODE, RNDV)
     @SPDISTUNIF( LOW, HIGH, RNDV)
     @SPDISTWEIB( SCALE, SHAPE, RNDV)
          ---
     @SPDISTTABLE( OUTC_TBLE, RNDV_ATTR[, PROB_ATTR])
          ---
     @SPTABLESHAPE( 'NAME', NOUTCOMES, NRNDVS)
     @SPTABLEOUTC( 'NAME', PROB, VAL1[,...,VALN])
     @SPTABLEINST( 'PARENT_NAME', 'INST_NAME')
     @SPTABLERNDV( 'INST_NAME', RNDV1[,...,RNDVN])
          ---
     @SPCORRKENDALL( RNDV1, RNDV2, RHO)
     @SPCORRPEARSON( RNDV1, RNDV2, RHO)
     @SPCORRSPEARMAN( RNDV1, RNDV2, RHO)
          ---
     @SPSAMPSIZE( STG, SAMPSZ)
          ---
     @SPCHANCE( 'SET', '>=|<=|=', PROB[, WEIGHT])
     @SPCHANCE( 'SET', ROW)
          ---
     @SPLOADSCENE( NSCENE)
     @SPNUMSCENE()
     @SPPRBSCENE( NSCENE)
     @SPMEAN( VAR)
     @SPSTDDEV( VAR)
     @SPMIN( VAR)
     @SPMAX( VAR)

    Trigonometric:
     @ACOS( X)
     @ACOSH( X)
     @ASIN( X)
     @ASINH( X)
     @ATAN( X)
     @ATAN2( Y, X)
     @ATANH( X)
     @COS( X)
     @COSH( X)
     @PI()
     @SIN( X)
     @SINH( X)
     @TAN( X)
     @TANH( X)

    Variable Domain:
     @BIN( VAR)
     @BND( LB, X, UB)
     @CARD( 'GROUP_NAME', X|N)
     @FREE( VAR)
     @GIN( VAR)
     @PRIORITY( VAR, N)
     @SEMIC( LB, X, UB)
     @SOS1( 'GROUP_NAME', X)
     @SOS2( 'GROUP_NAME', X)
     @SOS3( 'GROUP_NAME', X)

    Other:
     @BLOCKROW( BLOCK, ROW)
     @IF( COND, TRUE, FALSE)
     @RANK( ATTR)
     @USER( X1, ..., XN)
     @WARN( 'TEXT', COND)

 The following is an example of a valid model:

     MODEL:
       ! Two products that share a capacity;
       MAX = PROFIT1 * X1 + PROFIT2 * X2;
       X1 < 50;  X2 < 60;
       X1 + 2 * X2 < CAPACITY;
       PROFIT1 = 20;
       PROFIT2 = 30;
       CAPACITY < 120;
     END)"},

    {"LOOK", R"( LOOK command:

 Use  "LOOK"  to  examine  all  or part of the current model.
 The format is either:

    LOOK ALL

 to list the whole model, or,

    LOOK line1,line2

 to list lines line1 through line2.)"},

    {"QUIT", R"( QUIT command:

 Use "QUIT" to exit TALMO.  Any unsaved model will be lost!)"},

    {"COM", R"( COMMAND command:

 Gives a listing of all TALMO commands by category.)"},

    {"CAT", R"( CATEGORY command:

 Lists  the  categories  of  commands  and,  optionally,  the
 commands in the categories that you select.)"},

    {"TAKE", R"( TAKE command:

 Takes a series of commands from a file.  The contents of the
 file must appear exactly as  they  would  be  typed  at  the
 terminal.   A  file that the SAVE command has written can be
 read back with TAKE, which restores the model.)"},

    {"GO", R"( GO command:

 Solves the current model.)"},

    {"DEL", R"( DELETE command:

 Type   "DELETE  linerange"  to  delete  selected  lines from
 the current model.

 The form of LINERANGE is either:

    LINENUMBER 

 or,

    LINENUMBER1 LINENUMBER2)"},

    {"EXT", R"( EXTEND command:

 Adds lines to the end of the current model.  Mark the end of
 the new lines by typing "END".)"},

    {"ALT", R"( ALTER command:

 Use  "ALTER"  to edit the  current   model.  The  format is:

    "ALTER linerange 'oldtext'newtext'".

 The form of LINERANGE is either:

    LINENUMBER 

 or,

    LINENUMBER1 LINENUMBER2)"},

    {"DIV", R"( DIVERT command:

 Asks  for the name of a file.  All later high-volume output,
 solution reports for example, goes to  that  file  until  an
 RVRT command is given.)"},

    {"RVRT REV", R"( RVRT command:

 Undoes  a  DIVERT  command.   Later  output goes back to the
 terminal, or to the previous DIVERT file when more than  one
 is open.)"},

    {"EDIT", R"( Switches  TALMO  to full  screen  edit  mode.   Cursor keys,

 <PgUp>  and <PgDn> navigate through the model.  Other useful
 EDIT features are:

    <Home>             Go to the start of the model text
    <End>              Go to the end of the model text
    <PgUp>/<PgDn>      Go up or down a page
    Cntrl-S            Go to the start of the line
    Cntrl-E            Go to the end of the line
    Cntrl-right arrow  Go to the end of the word
    Shift-left  arrow  Go to the start of the word
    Cntrl-P            Find the matching parenthesis

 Note:  EDIT is only available on PC DOS versions of TALMO.)"},

    {"SOLU", R"( SOLUTION command:

 Prints  the  standard solution report.  Use "DIVERT" to send
 the report to disk, and "NONZ" to see nonzero  values  only.
 SOLU does not solve the model, so type "GO" first.

 You may specify an optional text string and/or  VAR/ROW/ATTR
 name in your command as follows:

    SOLU "TEXT" NAME
          -or-
    NONZ "TEXT" NAME

 The  string  TEXT is printed at the start of the report, and
 only variables, attributes or rows  whose  names  match  the
 NAME string:  WORK*  matches all that begin with WORK.)"},

    {"NONZ", R"( NONZEROES command:

 Prints  a  short  report  of  only  those variables that are
 nonzero and those rows that  are  binding.   NONZ  does  not
 solve the model, so type "GO" first.  The command makes most
 sense when the output style is "TERSE".

 You may specify an optional text string and/or  VAR/ROW/ATTR
 name in your command as follows:

    SOLU "TEXT" NAME
          -or-
    NONZ "TEXT" NAME

 The  string  TEXT is printed at the start of the report, and
 only variables, attributes or rows  whose  names  match  the
 NAME string:  WORK*  matches all that begin with WORK.)"},

    {"SAVE", R"( SAVE command:

 Saves  the  current  model  in  a  file in text format.  Use
 "TAKE" to read the model back.)"},

    {"GENL", R"( GENL command:

 Is disregarded.  Use "GEN" to display the  generated  model,
 and  "SMPS" to write it to a file in a format that all names
 fit.)"},

    {"GEN", R"( GEN command:

 Generates  and  displays  the  optimization  problem that is
 derived from the model:  each  row with its whole formula, a
 loop  member  by  member.  A model that  can   be   computed
 directly generates no optimization problem.)"},

    {"HELP", R"( HELP command:

 Type "HELP" alone for general information, or "HELP command"
 for information on one command.)"},

    {"PAGE", R"( PAGE command:

 Sets  the size of a page or screen in lines.  "PAGE 25", for
 example, pauses before the 25th line of a  report.   Type  a
 carriage return to see the next batch of lines.  A size of 0
 sets the page size to infinity, which is right for  hardcopy
 terminals.)"},

    {"IPTOL", R"( Form is:  IPTOL  F;   where  F  is a  nonnegative  fraction.
 When  searching  for  another  integer  solution, TALMO only
 considers solutions that are a fraction F  better  than  the
 best one found so far.)"},

    {"RANGE", R"( RANGE command:

 Prints  a  range  report  on  the  right-hand  sides and the
 objective coefficients.  Use "WIDTH" to set the width of the
 report, and "DIVERT" to send it to a file.

 The command is disabled unless ranges are computed, which is
 configured by typing "SET DUALCO 2".  Computing ranges slows
 the solution of the model.)"},

    {"TERS", R"( TERSE command:

 Selects  the terse output style.  The solution report is not
 printed automatically when the optimum is  found.   You  can
 browse   the   solution  with  commands  like  "NONZ".   Use
 "VERBOSE" to undo "TERSE".)"},

    {"VERB", R"( VERBOSE command:

 Returns  to the default "VERBOSE" output style, which undoes
 "TERSE".)"},

    {"BAT", R"( BATCH command:

 Toggles the echoing of input at the terminal.  In batch mode
 a script ends at the first error of a command or model, with
 exit status 1.  That a model is infeasible or unbounded is no
 error, but its answer.)"},

    {"MEM", R"( MEM command:

 Prints statistics on the memory used by the model generator.
 This memory is distinct from the memory of the solver.)"},

    {"SMPS", R"( SMPS command:

 Saves a linear or quadratic program in free MPS format.  Use
 FRMPS to read the file back.  MPS is a scalar format:   sets
 and  subscripted  variables  are  lost.  It is therefore not
 recommended for saving typical models.

 The  file of a maximum says OBJSENSE MAX.  Some programs skip
 this and minimize unless they are told,  others  refuse  the
 file.

 A  variable whose value the model itself fixes is not in the
 file. SET SUBOUT 0 keeps it.

 A  stochastic  model  becomes  four  files in  SMPS  format:
 NAME.SMPS lists NAME.CORE, NAME.TIME and NAME.STOC.)"},

    {"PAUS", R"( PAUSE command:

 In  a  TAKE  file, waits for the next carriage return at the
 terminal.  Any text after PAUSE on the same line is typed to
 the terminal.)"},

    {"TIME", R"( TIME command:

 Displays how long the TALMO session has lasted.)"},

    {"MIN MAX", R"( MIN/MAX commands:

 Models written in PERSA syntax are entered with MIN and MAX.
 The following example shows the same model in both syntaxes.

 TALMO syntax:

    MAX= 20*X + 30*Y;
    X<50;
    Y<60;
    X+2*Y<120;
    END

 PERSA syntax:

    MAX 20X + 30Y
    ST
    X<50
    Y<60
    X+2Y<120
    END

 The  TALMO  syntax  is  recommended,  because  it offers all
 features of the modeling language.  Type "MODEL:" before it.)"},

    {"INT GIN FREE SLB SUB", R"( INT/GIN/FREE/SLB/SUB commands:

 These  add a line to a model in PERSA syntax,  behind  "END".
 See HELP MIN for that syntax.

    INT X      X is 0 or 1.
    GIN X      X is a whole number.
    FREE X     X may be negative.
    SLB X 2    X is at least 2.
    SUB X 5    X is at most 5.

 In TALMO syntax @BIN, @GIN, @FREE and @BND do the same.)"},

    {"HMODEL HEXT", R"( HMODEL/HEXT commands:

 HMODEL  reads  the encrypted text of a hidden model.  It is
 the first word of the files that SAVE makes of such  models,
 so TAKE opens them.  HEXT adds such a text to the end of the
 current model.  See HELP HIDE.)"},

    {"BIP", R"( BIP command:

 Form is:  BIP  F;   where  F  is a  number.  When  searching
 for another integer solution, TALMO only considers solutions
 that are better than F:  bigger for MAX and smaller for MIN.

 "BIP NONE" removes any BIP value previously set.)"},

    {"WIDTH", R"( WIDTH command

 "WIDTH  N" sets the terminal line width for input and output
 to N characters.  This is useful when long names are cut  in
 the solution report.)"},

    {"HIDE", R"( HIDE command:

 Hides  the  text  of the model from the user.  Commands that
 show the text, such as LOOK and ALTER, are disabled, and disk
 copies  of hidden models are encrypted.  The model can still
 be solved and its solution reported.

 HIDE  asks for a password of up to 56 characters.  Type HIDE
 again and give the correct password to return the  model  to
 the unhidden state.

 SAVE seals a hidden model also with a key of your own, which
 TALMO  makes  at the first need and keeps in .config/talmo/
 hide.key in your home folder. Without this file nobody opens
 the model on another machine: copy it there, or name  it  in
 the environment variable TALMO_15_HIDE_KEY_FILE.)"},

    {"FREEZE", R"( FREEZE command:

 Saves  all  current tolerance settings in a file, TALMO.CNF,
 in the current folder.  They are loaded again when TALMO next
 starts there or solves a model from there.  See  the  SET
 command for the tolerances that can be saved.)"},

    {"STATS", R"( STATS command:

 The STATS  command displays summary statistics regarding the
 properties of the generated model.)"},

    {"PICTURE", R"( PICTURE command:

 Prints  an  abbreviated  picture  of the coefficients of the
 model in matrix form, which  helps  in  debugging.   Letters
 stand for the coefficients as follows:

    Letter Code      Coefficient Interval
    -------------------------------------
         Z           (    0.0,   0.1e-5)
         Y           [ 0.1e-5,   0.1e-4)
         X           [ 0.1e-4,   0.0001)
         W           [ 0.0001,   0.001 )
         V           [  0.001,   0.01  )
         U           [   0.01,   0.1   )
         T           [    0.1,   1.0   )
         A           [    1.0,   10.0  )
         B           [   10.0,   100.0 )
         C           [  100.0,   1000.0)
         D           [ 1000.0,   1.0e+4)
         E           [ 1.0e+4,   1.0e+5)
         F           [ 1.0e+5,   1.0e+6)
         G           >= 1.0e+6

 Linear  coefficients that are integers from 1 to 9 are shown
 as the digit, and what is nonlinear or random as a  question
 mark.   Zero  coefficients  on  the  left-hand  side are not
 shown; zero values on the right-hand side are.

 PICTURE L orders the rows and columns to a lower  triangular
 form,  PICTURE B 3 into three blocks, with the rows that join
 them below.)"},

    {"RMPS", R"( RMPS command:

 Reads  an  MPS  file and converts the model to TALMO format.
 Invalid characters in names become underscores.  Where names
 become equal, all but one get a number.)"},

    {"FRMPS", R"( FRMPS command:

 Reads a free-format MPS file and converts the model to TALMO
 format.   Invalid  characters  in  variable   names   become
 underscores,   and  names  longer  than  64  characters  are
 truncated.  It reads the same files as RMPS.)"},

    {"DBUID", R"( DBUID command:

 Enters  the  user id that a database reached through @ODBC()
 may require.  It is held only until TALMO ends, and must  be
 entered again in a later run.)"},

    {"DBPWD", R"( DBPWD command:

 Enters  the password that a database reached through @ODBC()
 may require.  It is held only until TALMO ends, and must  be
 entered again in a later run.)"},

    {"DEBUG", R"( DEBUG command:

 Locates formulation errors in infeasible or unbounded models.

 For an infeasible model DEBUG lists a Sufficient set of rows
 and bounds, any member of which removes  the  infeasibility
 when it is eased, and a  Necessary  set:  easing  a  member
 alone is not enough, as others contradict each other, too.
 For an unbounded model it lists the Necessary and Sufficient
 sets of variables to bound.)"},

    {"SMPI", R"TEXT( SMPI command:

 Saves the current model in MPI format.

 MPI  files  serve  to move models to and from the PERSA API,
 which imports them with "QSreadMPIFile()" and  exports  them
 with  "QSwriteMPIFile()".  They are for porting models only;
 use SAVE to keep a model.

 A  variable whose value the model itself fixes is not in the
 file. SET SUBOUT 0 keeps it.

 A  stochastic  model  becomes  four  files:  NAME.SMPI lists
 NAME.CORE, NAME.TIME and NAME.STOC, which "QSreadSMPIFile()"
 imports. RMPI reads NAME.CORE alone, with one value for each
 random one.)TEXT"},

    {"APISET", R"( APISET command:

 Changes  the  default  values of parameters of the PERSA API
 solver library, for those parameters that TALMO itself  does
 not offer.  The form is:

    APISET param-id {int|double} param-value

 where param-id is the parameter's id code, {int|double} says
 whether  it  is  an  integer  or  a  double  quantity,   and
 param-value  is  its new value.  These values are not stored
 in the configuration file.)"},

    {"DUAL", R"( DUAL command:

 Generates  the dual formulation of the current model.  Names
 of rows become names of variables, so you  should  name  all
 rows.   An  unnamed  row  gets  a  default  name  made of an
 underscore followed by the row's internal index.)"},

    {"XDETEQ", R"( XDETEQ command:

 Replaces  the  current  model,  which  must be a  stochastic
 programming   model,   by   its    explicit    deterministic
 equivalent.  SAVE the model first if you still need it.)"},

    {"SCENE", R"( SCENE command:

 "SCENE  N"  replaces  the  current model,  which  must be  a
 stochastic  programming model, by the model of  scenario  N,
 whose title names it.  SAVE the model first if you still
 need it.)"},

    {"RMPI", R"TEXT( RMPI command:

 Reads a model in MPI format and converts it to TALMO format.

 MPI  files  serve  to move models to and from the PERSA API,
 which imports them with "QSreadMPIFile()" and  exports  them
 with  "QSwriteMPIFile()".  They are for porting models only;
 use SAVE to keep a model.)TEXT"},

    {"SHOWNL", R"( SHOWNL command:

 Shows the nonlinear rows in a model.
 The  output  is  that  of  GEN,  but  only rows that contain
 nonlinearities are shown.)"},

    {"RLPF", R"( RLPF command:

 Reads a model in LP format, converting it to TALMO format.)"},

    {"TRACE", R"( TRACE command:

 "TRACE  N"  prints what the program is doing, more of it the
 higher N is, up to 5.  "TRACE 0" ends that.

 While  it is  on,  each solve also writes the problem to the
 files  TALMO.MPS,  TALMO.PTX,  TALMO.MPI  and  TALMO.PAR  in
 the current folder, over files of these names.)"},

    {"CLRMEM", R"( CLRMEM command:

 Gives all memory back.  The current model will be lost!)"},

    {"VECTOR", R"( VECTOR command:

 Writes the current model as sets and tables of data.)"},

    {"SLPF", R"( SLPF command:

 Saves the current model in MPI format, as SMPI does.)"},

    {"SOLVERLOG", R"( SOLVERLOG command:

 "SOLVERLOG  FILE"  writes the solver's own log to a file  at
 each  solve.  "SOLVERLOG" alone asks for its name;  an empty
 one ends that.)"},

    {"SOLVERPAR", R"( SOLVERPAR command:

 "SOLVERPAR  FILE"  writes  the  parameters  that  the solver
 library gets to a file at each solve.  "SOLVERPAR" alone asks
 for its name; an empty one ends that.)"},

    {"LISTFIX", R"( LISTFIX command:

 Lists  all  fixed  variables  that  get substituted out of a
 model, with each variable's name, its value and the  row  by
 which it is substituted.)"},
};
// Follows the table by itself when an entry is added or removed; the comma after the last entry
// adds no element. The division needs the array with its initializer in view, so it has to stand
// behind the table in the same source. Entries count from 0 to NHELPTOPICS - 1, as findTopic walks
// them, unlike the commands and options, whose numbers start at 1.
const int NHELPTOPICS = sizeof HELPTOPICS / sizeof *HELPTOPICS;
