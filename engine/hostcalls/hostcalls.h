// The functions that the engine asks of the program around it: showing text, reading lines, progress,
// prompts, charts. The desktop program supplies all of them; callable/ supplies them for programs that embed
// the engine, and hands a dozen on to such a program (callable/talmo.h). Only the engine's main thread calls
// them.
//
// Where a function takes `context`, that is state.host.GUICONTEXT, as the program handed it to COMMND.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct ENGINESTATE;

// Text and lines.
void PRINTB(); // shows what TEXTOUTF has buffered
void TEXTOUTF(std::string_view text, bool newline, bool direct);
void RECORD(ENGINESTATE& state, int mode); // 1: record what follows as an error's text, 0: hand it over
void EBOX(int error);                      // the error window, with the text recorded
// Waits for a line. `quit`: there is none any more. An empty line without quit: go on with a script that the
// program has started meanwhile. It may throw COMMANDDROPPED: the command that asks for the line ends.
struct COMMANDDROPPED {};
void EVENTLOOP(void* context, std::string& line, bool& quit);
std::string READCL();     // last line of the command window
void MORE(void* context); // a page is full

// Questions.
std::string GETRSPC(void* context, std::string_view prompt, bool secret);      // empty: cancelled
void GETRTIC(std::string_view name, int mode, double& value, bool& cancelled); // mode 2: a starting value
bool WARN(std::string_view text);                                              // true: stop
int PAWS(ENGINESTATE& state, std::string_view text);                           // 1: interrupt
bool MARKASPERSAMODEL(ENGINESTATE& state);          // true: read the model in plain LP syntax
void SIGBOXF(void* context, std::string_view text); // an information to confirm
int QV();                                           // 0: chart statements may run
void GOTOLF(int line);                              // moves the editor to a model line

// Progress and interrupts.
void USERINTERRUPT(void* context, int& flag); // 1: the user wants to stop
void SETFEINTFLAG(int flag);
extern "C" {                                      // a program in C may supply these
void WINDOZ(void* context);                       // lets the program handle its events
void STATUPD(void* context, int item, int value); // STATUS_VARIABLES ...
void NWATSUPC(void* context, int progress[16], double values[16]);
}
void GETGENERATESTATUS(int counts[7]); // known to programs; the engine no longer asks for it
void CLRSTS(int flag);
void CLRSTAT(int flag);
void NULLNAME();
void STSMEM(int free, int total);
void SHOWSTATUSWINDOW(int flag);
void DISPLAYSTATUSBAR(int flag);
void SETINTBUTTON(int flag);
void SETTALMOSTABILITYFLAG(int flag); // not 0: the engine waits, 0: it works
void UPDATESOLVEBUTTONS(int step);    // likewise
void QSBPOST(ENGINESTATE& state, int maximum, std::string_view caption); // progress bar
void QSBUPDT(int position);
void QSBREMV();
void SETPANE0LOCK2(ENGINESTATE& state, std::string_view text);
void SETPANE0UNLOCK(std::string_view text);

// Solutions and data.
void RECVAR(std::string_view name, double value, double dual);
// The solver library has found a better solution; `state` is the ENGINESTATE. Not 0: stop.
int STORENEWSOLUTION(int model, void* state, double objective, const double* values);
void NEWOUTLINESREADY();
void SELECTMULTIMIPSOLUTION(ENGINESTATE& state);
// Memory of the program, by the number that a model's @POINTER gives. Not 0: refused.
extern "C" {
[[nodiscard]] int GETPTRVALS(void* context, int pointer, int count, double* values);
[[nodiscard]] int PUTPTRVALS(void* context, int pointer, int count, const double* values);
}
[[nodiscard]] int GETPTRNAMES(void* context, int pointer, std::vector<std::string>& names);
[[nodiscard]] int PUTPTRSET(void* context, int pointer, const std::vector<std::string>& members);

// Charts of solution values, described as in the solution dialog. `chart` is the program's; each answers
// false when it refuses.
[[nodiscard]] bool CHARTCREATE(ENGINESTATE& state, void*& chart);
[[nodiscard]] bool CHARTTEMPLATESTRING(void* chart, std::string_view names);
[[nodiscard]] bool CHARTTYPE(void* chart, std::string_view type);
[[nodiscard]] bool CHARTHEADER(void* chart, std::string_view text);
[[nodiscard]] bool CHARTLEGEND(void* chart, int mode, std::string_view names);
[[nodiscard]] bool CHARTAXISLABELS(void* chart, int mode, std::string_view names);
[[nodiscard]] bool CHARTHISTOBINS(void* chart, int bins);
[[nodiscard]] bool CHARTDISPLAY(void* chart);
bool CHARTDELETE(void*& chart);

// Charts of values that the engine hands over.
[[nodiscard]] bool CHART2CREATE(void*& chart);
[[nodiscard]] bool CHART2TYPE(void* chart, std::string_view type);
[[nodiscard]] bool CHART2TITLE(void* chart, std::string_view text);
[[nodiscard]] bool CHART2XAXISTITLE(void* chart, std::string_view text);
[[nodiscard]] bool CHART2YAXISTITLE(void* chart, std::string_view text);
[[nodiscard]] bool CHART2ZAXISTITLE(void* chart, std::string_view text);
[[nodiscard]] bool CHART2LEGENDS(void* chart, const std::vector<std::string>& texts);
[[nodiscard]] bool CHART2LABELS(void* chart, const std::vector<std::string>& texts);
[[nodiscard]] bool CHART2LOADDATA(void* chart, const std::vector<double>& values);
[[nodiscard]] bool CHART2LOADOBJECTDATA(void* chart, int series, const std::vector<int>& seriesofvalue);
[[nodiscard]] bool CHART2LOADGROUPDATA(void* chart,
                                       const std::vector<int>& boundaries); // one more than groups
[[nodiscard]] bool CHART2HISTOBINS(void* chart, int bins);
[[nodiscard]] bool CHART2SHOW(void* chart); // opens the window; the record is the program's from then on
bool CHART2DELETE(void*& chart);
