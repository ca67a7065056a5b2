// The texts of the numbered messages.
#include "engine/messages/catalogue.h"

const MESSAGE MESSAGES[] = {
    {0, NOVIEW, "  The model generator ran out of memory."},
    {1, NOVIEW, "  Too many lines of text in model."},
    {2, NOVIEW, "  Too many characters in model text."},
    {3, NOVIEW,
     "  Overlength line, characters may have been lost off end.\n"
     "  Use carriage returns to break up over several input lines\n"
     "  so that line length does not exceed:{linewidth:4}\n\n"
     " {text:40}"},
    {4, NOVIEW, "  Valid lines are 1 to{lines:6}. Type 'ALL' to reference all lines."},
    {5, NOVIEW, "  There is no current model."},
    {6, NOVIEW, "  Too many nested TAKE commands."},
    {7, NOVIEW,
     " Unable to open file:\n"
     "    {name}"},
    {8, NOVIEW, "  Too many consecutive command errors.  Revert to terminal input."},
    {11, PLACEATONCE, "  Invalid input.  A syntax error has occurred.\n"},
    {12, PLACE, "  Missing right parenthesis."},
    {13, NOVIEW,
     "  A specified spreadsheet range was not found.\n"
     "     {text}"},
    {14, PLACE, "  Not enough temporary operator stack space."},
    {15, PLACE, "  No relational operator found."},
    {16, PLACE,
     "  All model objects must have the same parent set for this\n"
     "  operation."},
    {17, PLACE, "  Not enough index stack space."},
    {18, PLACE, "  Out of set stack space."},
    {19, PLACE, "  Invalid use of @INDEX() function."},
    {20, PLACE, "  Improper use of set name."},
    {21, PLACE, "  Improper use of attribute name."},
    {22, PLACE, "  Too many inequality or equality relations."},
    {23, PLACE, "  Improper number of arguments."},
    {24, PLACE, "  Invalid set name."},
    {26, PLACE, "  Improper number of index variables."},
    {27, PLACE,
     "  The following spreadsheet range is discontinuous:\n"
     "     {text}"},
    {28, PLACE, "  Invalid use of a row name."},
    {29, PLACE,
     "  Invalid number of initialization values in a DATA/INIT/CALC\n"
     "  statement.  The required number of values is:{2}."},
    {30, PLACE, "  A general failure occurred while attempting a link to Excel."},
    {31, PLACE, "  Invalid argument list for an @TEXT() function call."},
    {32, PLACE, "  Attempt to import a blank set member name."},
    {33, PLACE, "  Invalid argument list for an @OLE() function call."},
    {34, PLACE,
     "  Range lengths must be identical when importing\n"
     "  derived sets."},
    {35, PLACE, "  Unrecognized name in an output function."},
    {36, PLACE, "  Attempt to import invalid primitive set element name: {text}"},
    {37, PLACE,
     "  Name already in use: {text:64}\n"
     "   Choose a different name."},
    {38, MODELLINE,
     "  The ODBC server returned the following error message:\n\n"
     "  {text}"},
    {39, PLACE,
     "  The following set element was not derived from its\n"
     "  parent primitive set: {text}"},
    {40, PLACE, "  Invalid number of derived set index elements."},
    {41, PLACE, "  Out of attribute index space."},
    {42, MODELLINE,
     "  Explicit variable in set condition for set:\n"
     "    {set2}"},
    {43, MODELLINE,
     "  Executor error in set condition for set:\n"
     "     {set2}"},
    {44, PLACE, "  Unterminated condition."},
    {45, PLACE, "  Invalid argument list for an @ODBC function call."},
    {46, NOVIEW,
     "  Inadmissable file name:\n"
     "    {name}"},
    {47, NOVIEW,
     "  Too many files open:\n"
     "    {name}"},
    {48, NOVIEW,
     "  Unable to open file:\n"
     "    {name}"},
    {49, NOVIEW,
     "  Error reading file:\n"
     "    {name}"},
    {50, PLACE, "  Improper use of @FOR() function."},
    {51, PLACE, "  Ran out of generator memory compiling model."},
    {52, PLACE, "  Improper use of @IN() function."},
    {53, MODELLINE, "  Unable to locate range name: {text}"},
    {54, PLACE, "  Error reading from: {name}"},
    {55, NOVIEW,
     "  Unable to open @TEXT data file:\n\n"
     "    {name:196}"},
    {56, NOVIEW,
     "  Error reading from @TEXT data file:\n\n"
     "    {name:196}"},
    {57, NOVIEW,
     "  Invalid input encountered in @TEXT data file:\n\n"
     "    {name:196}\n\n"
     "  on line:\n\n"
     "    {text}"},
    {58, PLACE,
     "  Not enough values found in @TEXT data file:\n\n"
     "    {name:196}\n\n"
     "{2:10} values needed\n"
     "{3:10} values found"},
    {59, PLACE,
     "  Too many values encountered in @TEXT data file:\n\n"
     "    {name:196}\n\n"
     "  Number of values needed: {2}"},
    {60, PLACE, "  File name required in an @TEXT() input operation."},
    {61, NOVIEW, "  Command disregarded."},
    {62, NOVIEW, "  Ran out of workspace in model generation. ({1:1})"},
    {63, MODELLINE,
     "  Model is ill defined.\n\n"
     "  Check for undefined indices and/or conditions in expression: \n"
     "    {expression}"},
    {64, MODELLINE, "  Too many nested @FOR operators."},
    {65, MODELLINE, "  Improper use of @WARN() function."},
    {66, NOVIEW,
     "   Warning: Total fixed rows with non-unique roots: {roots}\n"
     "{?roots4}   The first three non-unique root row and variable pairs are:\n"
     "{!roots2}   The non-unique root row and variable pair is:\n"
     "{?roots2}{!roots4}   The non-unique root row and variable pairs are:\n"
     "{?roots1}     {rootpair1}\n"
     "{?roots2}     {rootpair2}\n"
     "{?roots3}     {rootpair3}\n"
     "   The solution is not unique and may not be optimal.\n"},
    {67, MODELLINE, "  Unsupported string arithmetic operation."},
    {68, MODELLINE, "  Multiple objective functions in model."},
    {69, MODELLINE,
     "  Undefined arithmetic operation.\n"
     "{?row1}  The error occurred in row: {row1}"},
    {70, MODELLINE,
     "  Subscript out of range on attribute:\n"
     "   {element}"},
    {71, MODELLINE,
     "  Improper use of a variable domain function\n"
     "  (e.g., @BIN, @BND, @FREE, @GIN or @SEMIC)."},
    {72, MODELLINE,
     "  Unable to solve for fixed variable:\n"
     "    {var2:196}\n"
     "  in constraint:\n"
     "    {row1:196}\n"
     "  Loosening the variable's bounds may help."},
    {73, NOVIEW, "  A user interrupt occurred."},
    {74, MODELLINE,
     "  Magnitude of bound exceeds: {infinity}\n"
     "  on variable: {var1:180}"},
    {75, MODELLINE, "  Conflicting bounds on variable: {var1:180}"},
    {76, NOVIEW, "  Error generating model."},
    {77, MODELLINE, "  Arithmetic error generating model."},
    {78, PLACE, "  Set sections not allowed in submodels."},
    {80, NOVIEW, " Not enough workspace generating model."},
    {81, NOVIEW, "  No feasible solution found."},
    {82, NOVIEW, "  Unbounded solution."},
    {83, PLACEATONCE, "  Attempt to use a function that is not valid in a model section.\n"},
    {84, PLACE,
     "  @ODBC and @POINTER may not be used with @WRITE/@WRITEFOR\n"
     "  in CALC sections."},
    {85, MODELLINE, "  Stack overflow. Expression too complex."},
    {86, MODELLINE,
     "  Arithmetic error in constraint:\n"
     "    {row1:196}"},
    {87, MODELLINE, "  Improper use of @IN/@INDEX function."},
    {88, NOVIEW, "  Solution is currently undefined."},
    {89, NOVIEW, "  Runtime error in solver routines.  Contact PERSA Systems."},
    {90, NOVIEW, "  The solver time limit was exceeded."},
    {91, NOVIEW, "  Invalid runtime parameter value."},
    {92, NOVIEW,
     "  Warning: The current solution may be nonoptimal/infeasible\n"
     "  for the current model."},
    {93, NOVIEW, "  Invalid switch in command line."},
    {100, MODELLINE, "  A submodel reference was expected."},
    {101, NOVIEW, "  Passwords don't match -- model not extended."},
    {102, NOVIEW, "  Unrecognized model object name: {text}"},
    {103, PLACE,
     "  Text literals not allowed in vector-based, non-text\n"
     "  output operations.  Use @WRITE() instead."},
    {104, NOVIEW,
     "  Model not solved yet, or the model has been solved\n"
     "  and doesn't contain any variables and constraints."},
    {105, MODELLINE,
     "  The following table is too small to receive\n"
     "  all requested output: {text}\n\n"
     "     Rows in table: {1}\n"
     "     Rows required: {2}"},
    {106, NOVIEW, "  Minimum and maximum values for width are:{1:5}{2:5}"},
    {107, NOVIEW, "  Invalid @POINTER() index value:{1:5}"},
    {109, NOVIEW, "  The solver iteration limit was exceeded."},
    {110, NOVIEW, "  Passwords are limited to{1:4} characters."},
    {111, NOVIEW, "  Command not available when model is hidden."},
    {112, NOVIEW, "  Incorrect password ... model remains hidden."},
    {113, NOVIEW,
     "  LOOK/SAVE failed ... the following line is too long:{1:8}\n"
     "  Increase the terminal width."},
    {114, NOVIEW, "  Password verification failed ... model will not be hidden."},
    {115, NOVIEW,
     "  Model must be at least 64 characters long for encryption.\n"
     "  Model will not be saved."},
    {116, NOVIEW, "  The maximum number of characters in a file name is:{1:4}"},
    {117, NOVIEW,
     "  Invalid command: {name}\n"
     "  Type 'COM' to see valid commands."},
    {118, NOVIEW,
     "  Ambiguous command: {name}\n"
     "  Type 'COM' to see valid commands."},
    {119, NOVIEW, "  The maximum number of characters in a file name is:{1:4}"},
    {120, NOVIEW, "  Unable to write CNF file to startup and working directories."},
    {121, NOVIEW, "  Range analysis not allowed on integer programming models."},
    {122, NOVIEW, "  Range reports not possible when range analysis is disabled."},
    {123, NOVIEW, "  Models must be either infeasible or unbounded to be debugged."},
    {124, PLACE, "  Attempt to initialize an attribute of a null set."},
    {126, NOVIEW,
     "  The following variable name was not recognized: \n"
     "    {text}"},
    {127, NOVIEW,
     "  The following variable is of a different dimension:\n"
     "    {text}"},
    {128, NOVIEW, "  The parameter index must be between 1 and{2:4}."},
    {129, NOVIEW,
     "  The parameter value is not valid.\n"
     "{?integer}  An integer value was expected in the range of:\n"
     "{?decimal}  A decimal value was expected in the range of:\n"
     "{?integer}{?upper} {lower} to {upper}\n"
     "{?integer}{!upper} {lower} to +inf.\n"
     "{?decimal}{?upper}    {lower} to {upper}\n"
     "{?decimal}{!upper}    {lower} to +inf."},
    {130, NOVIEW, "  The following parameter name was not recognized: {text:6}"},
    {131, NOVIEW, "  Unable to write parameters to configuration file."},
    {132, NOVIEW, "   One or more errors occurred while reading configuration file."},
    {133, NOVIEW, "  Unable to initialize workbook for OLE transfers."},
    {134, NOVIEW, "  Unable to complete all output operations."},
    {135, NOVIEW,
     "  The following fixed variable violates its\n"
     "  semicontinuous bounds: {var1:180}\n"
     "  Variable value: {real1}\n"
     "  Lower bound:    {real2}\n"
     "  Upper bound:    {real3}"},
    {136, NOVIEW, "  Error ({1:1}) performing @TEXT() output operation."},
    {137, NOVIEW, " Encrypted model is not in the proper format."},
    {138, NOVIEW, "  Too many nested divert files."},
    {139, NOVIEW,
     "  Divert command failed.  Unable to open file:\n"
     "    {name}"},
    {140, MODELLINE,
     "  A dual value was requested but dual computations\n"
     "  are disabled."},
    {141, MODELLINE,
     "  Range values were requested on a row that was\n"
     "  substituted from the model."},
    {143, NOVIEW,
     "  Output operation failed. Model objects not of same length:\n\n"
     "     {text:196}"},
    {144, PLACE, "  Invalid argument list for @POINTER function."},
    {145, NOVIEW, "  Error ({1:1}) performing @POINTER() output operation."},
    {146, NOVIEW,
     "  The following names appeared in the model and the data:\n"
     "{?1}    {member1}\n"
     "{?2}    {member2}\n"
     "{?3}    {member3}"},
    {147, NOVIEW, "  Unable to evaluate all @WARN() functions."},
    {148, PLACE, "  @OLE() function not supported on this platform."},
    {149, MODELLINE,
     "  Target range names and ODBC column names can't\n"
     "  take default values for index variable output."},
    {150, PLACE, "  ODBC interface not supported on this platform."},
    {151, PLACE, "  @POINTER() not supported on this platform."},
    {152, NOVIEW, "  Command not supported on this platform."},
    {153, PLACE, "  Set definitions not allowed in INIT sections."},
    {154, PLACE, "  Attempt to redefine a previously defined set."},
    {155, PLACE, "  Set member names may not be omitted in Data statements."},
    {156, PLACE,
     "  Incorrect number of arguments in a DATA/INIT/CALC statement.\n"
     "      Argument count must be a multiple of: {2}\n"
     "                 Number of arguments found: {3}\n"
     "                                Parent set: {set4}"},
    {157, PLACE, "  Attempt to use @INDEX() on an undefined set."},
    {158, PLACE, "  A set member name was expected."},
    {159, PLACE, "  A derived set member is not contained in its parent set."},
    {160, PLACE, "  Only one set may be defined in each DATA statement."},
    {161, PLACE, " Index variables may not share names with other variables."},
    {162, NOVIEW,
     "  Attempt to initialize mixed data types (text and numeric)\n"
     "  from a single workbook range: {text}"},
    {163, PLACE,
     "  Invalid number of data values for object:\n"
     "    {text}\n"
     "  Number of values found:   {2}\n"
     "  Number of values expected:{3}"},
    {164, PLACE,
     "  Invalid TALMO name:\n"
     "    {text}"},
    {165, PLACE, "  Set exports not supported with this function."},
    {166, MODELLINE,
     "  Attempt to output objects of varying length to a\n"
     "  tabular device:\n"
     "    {text}"},
    {167, NOVIEW,
     "{!ranges}  Incorrect number of ranges specified.\n"
     "{?ranges}  Incorrect number of ranges specified: {1}\n"
     "{?ranges}  Number of ranges required:            {2}"},
    {168, PLACE, "  Output modifiers not allowed on text data."},
    {169, PLACE, "  Runtime input of set members is not allowed."},
    {172, NOVIEW, "  Internal solver error.  Contact PERSA Systems."},
    {173, NOVIEW,
     "  A numeric error occurred in the solver. Check for potentially\n"
     "  undefined arithmetic operations in the model's constraints."},
    {174, NOVIEW, "  Out of memory in preprocessor."},
    {175, NOVIEW, "  Not enough virtual system memory."},
    {176, NOVIEW, "  Out of memory during solver postprocessing."},
    {177, NOVIEW,
     "  Out of memory allocating set:\n"
     "    {set2}"},
    {178, MODELLINE,
     "  Out of stack space allocating set:\n"
     "    {set2}"},
    {179, NOVIEW,
     "  The model translator had to patch names to make them compatible:\n"
     "     var names patched: {1}\n"
     "     row names patched: {2}\n"
     "  Name collisions may have occurred."},
    {180, NOVIEW, "  Unable to create model data structure."},
    {181, NOVIEW, "  Error extracting data from model structure."},
    {182, NOVIEW,
     "{!1}  Error in MPS, MPI or LP file.\n"
     "{?1}  Error in MPS, MPI or LP file on line number: {1}\n"
     "{?text}\n"
     "{?text}  Text of invalid line:\n"
     "{?text} {text}"},
    {183, MODELLINE,
     "  Invalid use of SP table declaration function @SPDISTTABLE.\n"
     "  Correct usage is:\n\n"
     "     @SPDISTTABLE( OUTCOMES, RANDOMS [,PROB]);"},
    {184, MODELLINE,
     "  Range values can't be reported when range\n"
     "  analysis is disabled."},
    {186, PLACE, "  Sets may not be intialized with @QRAND."},
    {187, PLACE,
     "  Only one LHS attribute may be intitialized in\n"
     "  an @QRAND statement."},
    {188, PLACE, "  Attributes initialized with @QRAND must belong to dense sets."},
    {189, PLACE, "  Invalid seed."},
    {190, PLACE, "  Invalid implicit set definition."},
    {191, LIBRARYTEXT,
     "  The PERSA API returned the following error code:{1}\n"
     "  PERSA API routine: {name:64}"},
    {192, PLACE, "  @WKX() no longer supported. Use @OLE() instead."},
    {193, NOVIEW, "  A solution is not available for this model."},
    {194, NOVIEW, "  Unable to create environment data structure."},
    {195, NOVIEW, "  An error occurred while attempting to write to a file."},
    {196, NOVIEW,
     "  A dual solution does not exist for this model.  Only the\n"
     "  primal will be displayed."},
    {197, MODELLINE, "  The model contains one or more vacuous @MAX or @MIN functions."},
    {198, NOVIEW,
     "  Quadratic model is not convex.  Please verify model is\n"
     "  correct or disable Quadratic Recognition with:\n\n"
     "     TALMO | Options | Nonlinear Solver | Quadratic Recognition."},
    {200, NOVIEW,
     "  Unable to compute dual solution.  Try turning off dual\n"
     "  computations and re-solving. API code:{1}"},
    {201, NOVIEW,
     "  The model is locally infeasible.  However, feasible solutions\n"
     "  may or may not exist in other regions.  Consider invoking the\n"
     "  global solver or the multistart feature."},
    {205, NOVIEW,
     "  The model is poorly scaled and may yield erratic results. The\n"
     "  units of the rows and variables should be rescaled so the\n"
     "  model's coefficients cover a much smaller range.\n\n"
     "   Largest coef: {exact1}\n"
     "{!2}    On variable: <right-hand side>\n"
     "{?2}    On variable: {var2}\n"
     "         In row: {row1}\n"
     "  Smallest coef: {exact2}\n"
     "{!4}    On variable: <right-hand side>\n"
     "{?4}    On variable: {var4}\n"
     "         In row: {row3}"},
    {206, NOVIEW,
     "  A model may not be solved with linearization and the\n"
     "  global solver simultaneously enabled.  Linearization\n"
     "  will be temporarily disabled."},
    {207, PLACE, "  Missing left parenthesis."},
    {208, PLACE, "  @WRITEFOR() may only appear in DATA and CALC sections."},
    {209, PLACE, "  Relational operators not allowed in @WRITEFOR() statements."},
    {210, PLACE, "  Invalid usage of @WRITEFOR() function."},
    {211, MODELLINE,
     "  Arithmetic error in output operation.\n"
     "  Instruction pointer:{3}"},
    {212, MODELLINE,
     "  Subscript out of range on set name:\n"
     "    {set1}"},
    {213, PLACE, "  Text operand not permitted here."},
    {214, PLACE, "  Duplicate initialization of a variable."},
    {215, PLACE, "  Output modifiers not allowed here (e.g., @DUAL)."},
    {216, MODELLINE, "  Prefix function expected a text argument."},
    {217, MODELLINE, "  Prefix function expected a numeric argument."},
    {218, NOVIEW, "  Prefix function expected a row or variable index argument."},
    {219, MODELLINE,
     "  Unable to find a specified instance of row name:\n"
     "    {constraint1}"},
    {220, MODELLINE, "  Unsupported operation on text operand."},
    {221, MODELLINE, "  Text handle limit exceeded -- expression is too complex."},
    {222, MODELLINE,
     "  A variable or row reference argument was expected\n"
     "{?function}  for the following function:\n"
     "{?function}     {function}"},
    {223, NOVIEW, "  A dynamic range exceeded boundary limits writing to range: {text}"},
    {224, MODELLINE,
     "  The following range is too small to receive\n"
     "  all requested output: {text}\n\n"
     "     Cells in range: {1}\n"
     "     Cells required: {2}"},
    {225, PLACEATONCE,
     "  Invalid format for a CALC expression.  CALC expressions\n"
     "  must be simple assignments, e.g., x = f(...);\n"
     "{?place}\n"
     "{?place}  The error occurred on, or near, the following line:\n"
     "{?place}"},
    {226, NOVIEW, "  Default workbook not open."},
    {227, PLACE,
     "  The following range: {text}\n"
     "  Must have a column count equal to the number of\n"
     "  model objects being imported/exported: {2}"},
    {228, NOVIEW, "  Invalid API parameter index."},
    {229, NOVIEW, "  Invalid API parameter type."},
    {230, NOVIEW, "  Invalid API parameter value."},
    {231, NOVIEW,
     "  Unable to set Persa API parameter:\n"
     "       id: {1}\n"
     "{?2}     type:       DOUBLE\n"
     "{?2}    value: {real1}\n"
     "{!2}     type:          INT\n"
     "{!2}    value: {3}"},
    {232, NOVIEW, "  Range analysis not available on quadratic programs."},
    {233, NOVIEW, "  The debugging process was interrupted. Results are incomplete."},
    {234, NOVIEW, "{truncated}"},
    {235, NOVIEW,
     "  The model is nonlinear and may not be generated as a\n"
     "  linear program.  The nonlinearity was found in row:\n"
     "     {name}"},
    {236, MODELLINE,
     "  @FORMAT() requires two arguments.  The first is the value to be\n"
     "  displayed and may be either numeric or text.  The second is the\n"
     "  format template, which must be text.  For example:\n"
     "     @FORMAT( X, '14.5g')\n"
     "  will cause X to be displayed using five significant digits in a\n"
     "  field of 14 characters."},
    {237, NOVIEW, "  Range analysis not currently available on this model."},
    {238, NOVIEW,
     "  Objects displayed by @TABLE() are limited to\n"
     "  a dimension of:{1}"},
    {239, NOVIEW,
     "  A report is too wide to display. Increase the page\n"
     "  width limit and try again."},
    {240, NOVIEW,
     "  Invalid use of @TABLE() output function.  Use one of:\n\n"
     "     @TABLE( Attr|Set);\n"
     "     @TABLE( Attr|Set, nm_hz_ind);\n"
     "     @TABLE( Attr|Set, prim_set_hz_1,..., prim_set_hz_i);\n"
     "     @TABLE( Attr|Set, prim_set_1,..., prim_set_n, nm_hz_ind);\n\n"
     "  Currently, @TABLE() output may only be routed to @TEXT()."},
    {241, PLACE,
     "  An @IFC structure is too deeply nested.\n"
     "  Nesting limit is:{2}"},
    {242, PLACE, "  Invalid use of @IFC construct."},
    {243, PLACE, "  Multiple @ELSE blocks were found."},
    {244, PLACE, "  @IFC control structure only allowed in CALC sections."},
    {245, PLACE, "  An unterminated @IFC structure was found."},
    {246, PLACE, "  The @SOLVE() function is only valid in CALC sections."},
    {247, PLACE, "  Invalid use of a submodel name."},
    {248, PLACE, "  Submodel names must be unique."},
    {249, PLACE, "  Submodel not valid here."},
    {250, PLACE, "  Submodel not defined yet."},
    {251, NOVIEW, "  Model contains an unterminated SUBMODEL statement."},
    {252, NOVIEW, "  A variable or row reference was expected."},
    {253, PLACE, "  This operation allowed only in CALC sections (e.g., @SOLVE())."},
    {254, PLACE, "  Invalid parameter argument for @SET( param, value)"},
    {255, PLACE, "  Improper usage of a CALC command function (e.g., @SOLVE())."},
    {256, PLACE, "  @WHILE() allowed only in CALC sections."},
    {257, MODELLINE, "  Invalid argument for @SET( 'param', value)"},
    {258, NOVIEW,
     "  Model execution halted.  STOP statement encountered\n"
     "  at line: {line}\n\n"
     " {text}"},
    {259, PLACE, "  File name length exceeds: {linewidth}"},
    {260, PLACE,
     "  @BREAK() may only appear in @WHILE() and @FOR() loops\n"
     "  inside a CALC section."},
    {261, MODELLINE,
     "  Invalid argument for @RELEASE().  Arguments must be\n"
     "  single variable references, e.g., @RELEASE( X)."},
    {262, MODELLINE, "  Invalid argument for @APISET( param-id, 'int|double', value)"},
    {263, NOVIEW, "  Model was found to be feasible and cannot be debugged."},
    {265, NOVIEW, "  Duplicate variables were found in the semi-continuous set."},
    {266, NOVIEW, "  Bounds out of range on a semi-continuous variable."},
    {267, MODELLINE, "  @SPCHANCE, @SOS, or @CARD set label exceeds length limit of: {namewidth}"},
    {268, MODELLINE, "  Variable set label used to represent more than one set type."},
    {269, MODELLINE,
     "  The first argument to @SOS/@CARD must be a string, representing\n"
     "  the label for the variable set (e.g., @SOS1( 'MYSET', X)."},
    {270, NOVIEW,
     "  The SOS/CARD set:            {sos1}\n"
     "  Contains the fixed variable: {var2}"},
    {271, NOVIEW,
     "  No cardinality was specified for @CARD set: {sos1}\n"
     "  Enter cardinality with @CARD('SET', N), where N is a\n"
     "  non-negative integer."},
    {272, NOVIEW, "  Dual models may only be generated for linear programs."},
    {274, NOVIEW,
     "  The model contains functions not supported by the global\n"
     "  solver.  You will need to either remove these functions or\n"
     "  disable the global solver option."},
    {276, NOVIEW,
     "  Primal2 may not be run without barrier running in parallel.\n"
     "  Please enable barrier on a core."},
    {277, NOVIEW,
     "  Inconsistent bounds on variable: {var2}\n"
     "  in the SOS/CARD set: {sos1}"},
    {278, PLACE,
     "  Error in dynamic set definition for set: \n"
     "    {set2}"},
    {279, MODELLINE,
     "  An unallocated set was referenced:\n"
     "    {set1}"},
    {280, PLACE, "  Invalid syntax for a CALC section I/O operation."},
    {281, PLACE, "  I/O operations may only appear in CALC, DATA and INIT sections."},
    {282, PLACE, "  Sets may only be initialized in SETS and DATA sections."},
    {283, PLACE,
     "  Text and numeric objects can't be combined in a\n"
     "  single @POINTER operation."},
    {284, PLACE,
     "  Invalid @POINTER set I/O operation.  @POINTER can only\n"
     "  reference one set at a time.  Additional sets and/or\n"
     "  attributes will require additional @POINTER statements."},
    {285, PLACE,
     "  Incorrect usage of @RANK. Valid syntax is:\n\n"
     "     ATTR_RANK = @RANK( ATTR1[,...,ATTRN]);\n\n"
     "  In addition, @RANK may only be used in CALC sections."},
    {286, PLACE,
     "  Incorrect usage of @SOLU.  Valid syntax is:\n\n"
     "     @SOLU( [0|1[, OBJECT_NAME[, 'HEADER_TEXT']]]);\n\n"
     "  In addition, @SOLU may only be used in CALC sections."},
    {287, MODELLINE,
     "  Incorrect usage of @SPSTGVAR/@SPSTGRNDV/@SPSTGROW.\n"
     "  Valid syntax is:\n\n"
     "     @SPSTGVAR( STAGE, VARIABLE_REFERENCE);\n"
     "     @SPSTGRNDV( STAGE, VARIABLE_REFERENCE);\n"
     "     @SPSTGROW( STAGE, ROW_REFERENCE);"},
    {288, MODELLINE,
     "  Invalid stage value. Stages must be non-negative integers.\n"
     "  In addition, random variables are not allowed in stage 0."},
    {289, MODELLINE, "  Stochastic properties may only be assigned once."},
    {290, PLACE, "  Invalid declaration of a stochastic distribution."},
    {291, PLACE, "  Name is too long.  Max allowed length is:{namewidth}"},
    {292, PLACE, "  Name already in use: {text:64}"},
    {293, MODELLINE, "  Invalid distribution parameter:{real1}"},
    {294, PLACE, "  Invalid use of @SPTABLEOUTC( 'NAME', PROB, X1,...,XN)."},
    {295, PLACE, "  Outcome table name not previously defined: {text:40}"},
    {296, PLACE, "  Incorrect number of outcomes for outcome table: {text:40}"},
    {297, PLACE, "  Invalid use of @SPTABLERNDV( 'NAME', RV1,...,RVN)."},
    {298, PLACE,
     "  Incorrect number of random variables assigned to distribution: \n"
     "    {text:40}"},
    {299, PLACE,
     "  Variables assigned to distributions must be designated\n"
     "  as random variables using @SPSTGRNDV()."},
    {300, PLACE, "  Random variables can be assigned to only one distribution."},
    {301, PLACE, "  Invalid use of @SPTABLEINST( 'DISTNAME', 'INSTNAME')."},
    {302, PLACE, "  Invalid use of @SPSAMPSIZE( STAGE, SAMPSIZE)."},
    {303, NOVIEW,
     "  Probabilities do not sum to 1 for outcome table:\n"
     "    {name}\n"
     "  Sum of probabilities: {real1}"},
    {304, NOVIEW,
     "  No outcomes declared for outcome table:\n"
     "    {name}"},
    {305, NOVIEW, "  No random variables assigned to stage:{1}"},
    {306, MODELLINE, "  SP correlation types can't be mixed in the same model."},
    {307, NOVIEW, "  Stochastic programs must have at least two stages."},
    {308, NOVIEW,
     "  Linearization option not permitted on stochastic\n"
     "  programs.  You may use the global solver instead.\n"
     "  Linearization will be temporarily disabled."},
    {310, NOVIEW, "  Invalid SP correlation matrix."},
    {311, NOVIEW,
     "  Attempt to correlate the non-random variable:\n"
     "    {var1:196}"},
    {312, PLACE,
     "  Invalid correlation coefficient: {real1}\n"
     "  for the following variables:\n"
     "    {var1:196}\n"
     "    {var2:196}"},
    {313, PLACE,
     "  Scenario indices must be integral, greater than 0, and\n"
     "  may not exceed the total number of scenarios."},
    {314, PLACE, "  Scenario index out of range.  Index value:{1}"},
    {315, NOVIEW,
     "  The following set member:\n"
     "    {textpart3}\n"
     "  appears more than once in set: \n"
     "    {set2}"},
    {316, LIBRARYTEXT,
     "  Unable to generate the deterministic equivalent.\n"
     "{?1}"},
    {317, NOVIEW, "  The model is not a stochastic program."},
    {319, NOVIEW, "  One or more SP scenario solutions do not exist."},
    {320, MODELLINE,
     "  @SPLOADSCEN() failed for scenario: {1}\n"
     "  Scenario solution not defined."},
    {321, LIBRARYTEXT,
     "  Unable to generate individual scenario model.\n"
     "{?1}"},
    {322, NOVIEW, "  No constraints were assigned to stage:{1}"},
    {323, NOVIEW,
     "  The following random variable is not assigned\n"
     "  to a stochastic distribution:\n"
     "    {var1:196}\n"},
    {324, NOVIEW,
     "  The following random variable attribute has\n"
     "  elements belonging to different stages:\n"
     "    {attribute1}\n"},
    {325, NOVIEW,
     "  The following probability or outcome attribute\n"
     "  contains non-constant elements:\n"
     "    {attribute1}\n"},
    {326, NOVIEW,
     "  The SP sample sizes are not large enough to\n"
     "  generate a meaningful sample."},
    {327, NOVIEW, "  Unsupported MPI instruction code: {1}"},
    {328, NOVIEW, "  Multiple wildcard characters (*) not supported."},
    {329, MODELLINE, "  Error executing an @CHART function."},
    {330, MODELLINE,
     "  Invalid chart type, use: 'BAR', 'BUBBLE','CONTOUR',\n"
     "  'CURVE', 'HISTO', 'LINE', 'NETARC', 'NETNODE',\n"
     "  'PIE', 'RADAR', 'SCATTER', or 'SURFACE'."},
    {331, MODELLINE, "  Invalid argument for an @CHART function."},
    {332, PLACE, "  @CHART functions not supported in TALMO API."},
    {334, NOVIEW,
     "{!stage}  No recourse variables assigned to at least one stage.\n"
     "{?stage}  No recourse variables assigned to stage:{1}"},
    {335, MODELLINE,
     "  Invalid @SPCHANCE usage.  Use one of the following:\n"
     "     @SPCHANCE( <set_name>, \"<= or >=\", probability[, objflag]);\n"
     "     @SPCHANCE( <set_name>, <row_name>);"},
    {336, NOVIEW, "  Chance-constrained programs can currently have only one stage."},
    {337, NOVIEW,
     "  The following chance-constrained set is empty:\n\n"
     "    {chance1}"},
    {338, MODELLINE, "  The chance-constrained set name is already in use."},
    {339, MODELLINE,
     "  The chance-constrained set name was not previously defined.\n"
     "  using: @SPCHANCE( 'name', '<='|'>=', probability."},
    {340, NOVIEW,
     "  The chance-constrained row:\n\n"
     "      {row1}\n\n"
     "  does not contain any random variables."},
    {341, NOVIEW,
     "  The objective row may not be assigned to a\n"
     "  chance-constrained set."},
    {342, NOVIEW,
     "  The 'Assume Model is Linear' option may not be applied\n"
     "  to stochastic models."},
    {343, NOVIEW, "  Stochastic models must have at least 2 scenarios."},
    {344, NOVIEW,
     "  A non-chance-constrained row contains random variables:\n\n"
     "    {row1}"},
    {345, NOVIEW,
     "  The following row has more than one CCP set assignment:\n\n"
     "    {row1}"},
    {346, NOVIEW,
     "  An invalid set reference was found inside the model's constraints.\n"
     "  The reference was to set: {set2}"},
    {347, NOVIEW,
     "  An invalid/unsupported function code was encountered.\n"
     "  Processing will halt. Contact PERSA Systems for assistance."},
    {348, NOVIEW, "  Unable to complete ALTER command -- processing terminated."},
    {349, NOVIEW,
     "  The following variable violates its bounds:\n"
     "  {var1:180}\n"
     "  Variable value: {real1}\n"
     "  Lower bound:    {real2}\n"
     "  Upper bound:    {real3}"},
    {350, NOVIEW,
     "  The following variable violates its integrality condition:\n"
     "     {var1:180}"},
    {351, NOVIEW,
     "  The multistart option may not be used in conjunction with\n"
     "  SLP solver option.  Multistart will be disabled."},
    {352, PLACE, "  Nested CALC and/or PROCEDURE sections not allowed."},
    {353, PLACE, "  The limit on recursive prodedure calls is: {1}"},
    {354, PLACE,
     "  Debugging currently not supported for stochastic models.\n"
     "  As an alternative, you may generate the deterministic\n"
     "  equivalent model and debug it instead."},
    {355, MODELLINE,
     "  Invalid set member for insertion in to set:\n"
     "{?set2}    {set2}"},
    {356, MODELLINE,
     "  Inserting members into primitive sets is not currently\n"
     "  supported.  Use a derived set instead.\n"
     "{?set2}\n"
     "{?set2}  Set name: {set2}"},
    {357, NOVIEW,
     "  The model is entirely fixed.  You may need to disable fixed\n"
     "  variable reduction."},
    {358, MODELLINE, "  Improper use of @BLOCKROW( BLOCKID, ROWNAME) function."},
    {359, NOVIEW, "  Unable to find a block partitioning. "},
    {360, PLACE, "  Invalid procedure reference."},
    {361, MODELLINE,
     "  Invalid use of @INTEGRAL.  Correct usage is:\n\n"
     "     @INTEGRAL( Procedure, X, LowerBoundX, UpperBoundX, Y)"},
    {362, NOVIEW,
     "  Invalid use of @POSD.  Correct usage is:\n\n"
     "     @POSD( X)\n\n"
     "  where X is a matrix of optimizable variables. The matrix\n"
     "  must be lower triangular, upper triangular or square.\n"
     "  If the matrix is sparse, then it must be lower or upper triangular.\n"
     "  @POSD() statements may not appear in CALC sections."},
    {364, PLACE, "  @CHART() not supported on this platform."},
    {9999, NOVIEW,
     "  The optimizer failed due to a serious error.  Please refer\n"
     "  to your documentation under Appendix B, \"Error Messages\"."},
};

const int NMESSAGES = sizeof MESSAGES / sizeof MESSAGES[0];
