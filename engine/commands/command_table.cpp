/*
 * Holds the table of commands and the small functions behind many of its entries. FINDCOMMAND()
 * turns the word at CMDPOS into a place in the table; the command loop checks the flags there and
 * calls the function with the rest of the line still in IOSTATE. The functions read their
 * arguments from that line or ask for them, then change a setting, edit or write the model text,
 * or fill a RUNREQUEST and hand it to the solver. Complaints go through ERRMSH(), not through a
 * return value.
 */
#include "engine/commands/command_table.h"

#include <algorithm>
#include <cmath>

#include "engine/commands/alter.h"
#include "engine/commands/command_loop.h"
#include "engine/commands/configuration_file.h"
#include "engine/commands/hurdle_and_range.h"
#include "engine/commands/memory_statistics.h"
#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/model_files.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/solution_report.h"
#include "engine/session/api_parameters.h"
#include "engine/session/arguments.h"
#include "engine/session/diversion.h"
#include "engine/session/hidden_model.h"
#include "engine/session/input.h"
#include "engine/session/look.h"
#include "engine/session/model_text.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "engine/session/solver_log.h"
#include "engine/solver/SOLVER.h"
#include "engine/solver/result_summary.h"
#include "platform/numerics/formatted.h"

namespace {

// Emptying the line along with the message keeps what is left of it from being read as something
// else.
void refuse(ENGINESTATE& state, int message) {
  ERRMSH(state, message);
  state.io.CMDLEN = 0;
}

void disregard(ENGINESTATE& state) {
  refuse(state, MSG_DISREGARDED);
}
void unsupported(ENGINESTATE& state) {
  refuse(state, MSG_UNSUPPORTED);
}

// A note between blank lines on the screen.
void note(ENGINESTATE& state, std::initializer_list<std::string> lines) {
  WRITEBLANKLINES(state, state.io.OUTFILE, 1);
  for (const std::string& line : lines) WRITELINE(state, state.io.OUTFILE, line);
  WRITEBLANKLINES(state, state.io.OUTFILE, 1);
}

void showChange(ENGINESTATE& state, int before, int after) {
  note(state, {" Old value:" + FMTFIXED(before, 8), " New value:" + FMTFIXED(after, 8)});
}

// The signed number behind the command word or in the answer; false when there is none.
[[nodiscard]] bool askNumber(ENGINESTATE& state, std::string_view question, double& value) {
  // When this returns false the value may not have been set, so callers have to test the answer
  // before they look at the value.
  PROMPTREAD(state, question);
  if (state.io.CMDLEN < 1) return false;
  // The sign is taken off first and put back by multiplying; a missing sign counts as plus.
  double sign = GETCMDSIGN(state) < 0 ? -1 : 1;
  if (!GETCMDNUMBER(state, value)) return false;
  value *= sign;
  return true;
}

// Model text.

// Text may follow on the same line, also without a blank: MODEL:MAX=X;
void model(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  // The word is skipped by its length and not up to a blank, since text may touch it. In
  // MODEL:MAX=X; CMDPOS goes from 1 to 6, finds the colon there and ends at 7, on the M of MAX.
  io.CMDPOS += int(std::string_view("MODEL").size());
  if (io.CMDPOS <= io.CMDLEN && io.CMDLINE[io.CMDPOS - 1] == ':') ++io.CMDPOS;
  MODELENTRY(state, false, false, false);
}

void lpModel(ENGINESTATE& state) {
  // MIN or MAX is itself the beginning of the model, so the line is read again from its first
  // character.
  state.io.CMDPOS = 1;
  MODELENTRY(state, false, true, false);
}

template <bool EXTEND>
void hiddenModel(ENGINESTATE& state) {
  HIDDENENTRY(state, EXTEND);
}

void extend(ENGINESTATE& state) {
  // What is added is read in the syntax that the model already has, which SYNTAXMODE tells.
  MODELENTRY(state, true, state.reader.SYNTAXMODE, false);
}

void lpDeclaration(ENGINESTATE& state) {
  // Words such as INT or GIN are declarations of a model in the other syntax; without one, or with
  // a hidden model, there is nothing that they could be added to.
  if (!state.reader.SYNTAXMODE || state.text.MODELHIDDEN > 0) return disregard(state);
  MODELENTRY(state, true, true, true);
}

void look(ENGINESTATE& state) {
  int first, last;
  READLINERANGE(state, first, last);
  if (first < 1) return;
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  LOOK2(state, first, last, true, false, true, 0);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
}

void del(ENGINESTATE& state) {
  int first, last;
  READLINERANGE(state, first, last);
  if (first < 1) return disregard(state);
  DELETELINES(state, first, last);
}

template <int KIND>
void readModelFile(ENGINESTATE& state) {
  READMODELFILECMD(state, KIND);
}

// A file that cannot be written whole leaves the one that was there.
void save(ENGINESTATE& state) {
  int unit = FILEPROMPT(state, FILE_REPLACE);
  if (unit == 0) return;
  if (state.text.MODELHIDDEN > 0) {
    // The text of a hidden model must not be written plainly, so HMODEL2() writes it in the loop's
    // place.
    const FAILURE error = HMODEL2(state, unit);
    if (error == 0) return CLOSEOUTPUT(state, unit);
    DISCARDFILE(state, unit);
    return ERRMSH(state, error);
  }
  // Lines of any length, as they were typed: the file has to read back as the same model.
  if (!state.reader.SYNTAXMODE && !BEGINSMODEL(state)) FPUTLINE(state, unit, " MODEL:");
  bool ended = false;
  for (int k = 1; k <= state.text.NLINES; ++k) {
    std::string line = MODELLINE(state, k);
    FPUTLINE(state, unit, line);
    ended = ended || ISENDWORD(line);
  }
  if (!ended) FPUTLINE(state, unit, " END");
  CLOSEOUTPUT(state, unit);
}

// Output and input.

void divert(ENGINESTATE& state) {
  if (const FAILURE failure = DODIVE(state, "", "w")) ERRMSH(state, failure);
}

void pause(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  SKIPCMDTOKEN(state);
  // ORIGLINE has the letters as they were typed. CMDPOS counts from 1 but is used as a place from
  // 0, which skips one character: in PAUSE Hi with CMDPOS on the blank at 6, the text is Hi.
  std::string text = io.CMDPOS < io.CMDLEN ? io.ORIGLINE.substr(io.CMDPOS, io.CMDLEN - io.CMDPOS) : "";
  PAWS(state, text);
}

void listCommands(ENGINESTATE& state, bool menu) {
  LISTCOMMANDS(state, state.io.OUTFILE, menu);
  if (state.io.DIVERTFILE != state.io.OUTFILE) LISTCOMMANDS(state, state.io.DIVERTFILE, menu);
}

void elapsed(ENGINESTATE& state) {
  const int days = DATETODAY() - state.host.SESSIONSTARTDAY;
  // The days make up for midnight. A session begun at second 86000 and asked about at second 400
  // of the next day has lasted 86400 + 400 - 86000 = 800 seconds, shown as 0 hours, 13 minutes, 20
  // seconds.
  const int seconds = int(days * 86400 + CLOCKSECONDS() - state.host.SESSIONSTARTSECS);
  WRITEAPART(state, state.io.DIVERTFILE,
             FORMATTED(" Session time: %d hours, %d minutes, %d seconds", seconds / 3600, seconds / 60 % 60,
                       seconds % 60));
}

// Settings.

void trace(ENGINESTATE& state) {
  constexpr int HIGHEST = 5;
  double value;
  if (!askNumber(state, "Trace level?", value)) return;
  int before = state.io.TRACELEVEL;
  // A level above the highest is lowered without a message: 9 becomes 5. The lower bound keeps the
  // conversion to int within range.
  state.io.TRACELEVEL = int(std::clamp<double>(value, -HUGECOUNT, HIGHEST));
  showChange(state, before, state.io.TRACELEVEL);
}

void page(ENGINESTATE& state) {
  double value;
  // The order of the tests matters, as the value may be read only after askNumber() has succeeded.
  // The upper limit makes the conversion below fit an int; a fraction is cut off there.
  if (!askNumber(state, "Page length?", value) || value < 0 || value > HUGECOUNT) return disregard(state);
  int before = state.options.LENPAG;
  state.options.LENPAG = int(value);
  showChange(state, before, state.options.LENPAG);
}

void width(ENGINESTATE& state) {
  constexpr int NARROWEST = 64;
  double value;
  if (!askNumber(state, "Terminal width? ", value)) return disregard(state);
  // Clamping comes before the conversion, because a double beyond the range of int has no defined
  // result. A negative width becomes 0 and is refused below.
  int columns = int(std::clamp<double>(value, 0, HUGECOUNT));
  if (columns < NARROWEST || columns > state.io.LINEWIDTH) {
    // The message names the limits, so they have to be stored before refuse() is called.
    state.errors.ERRARG[1] = NARROWEST;
    state.errors.ERRARG[2] = state.io.LINEWIDTH;
    return refuse(state, MSG_WIDTHLIMITS);
  }
  int before = state.options.LINLEN;
  state.options.LINLEN = columns;
  showChange(state, before, columns);
}

void iptol(ENGINESTATE& state) {
  double value;
  if (!askNumber(state, "IPTOL?", value) || value < 0 || value > 1) return disregard(state);
  double before = state.options.IPTOLR;
  state.options.IPTOLR = value;
  note(state, {" Old value:" + FMTGENERAL(before, 20, 8), " New value:" + FMTGENERAL(value, 20, 8)});
}

void freeze(ENGINESTATE& state) {
  if (!PUTCONFIG(state, "", "")) return ERRMSH(state, MSG_OPTIONSNOTSAVED);
  note(state, {" Parameters successfully saved to file:", "   " + GETCFGLOC(state)});
}

void dbuid(ENGINESTATE& state) {
  PROMPTREAD(state, "Database user id? ");
  const IOSTATE& io = state.io;
  // An empty answer stores an empty user id. Otherwise the id is taken from ORIGLINE, since upper
  // and lower case may matter to a database.
  std::string user = io.CMDLEN < 1 ? "" : io.ORIGLINE.substr(io.CMDPOS - 1, io.CMDLEN - io.CMDPOS + 1);
  DBUSER(state, 1, user, state.io.DBPWD);
  state.io.CMDLEN = 0;
}

void dbpwd(ENGINESTATE& state) {
  std::string password = READPASSWORD(state, "Database password?");
  DBUSER(state, 1, state.io.DBUID, password);
}

// Solving and reports.

void run(ENGINESTATE& state, const RUNREQUEST& request) {
  (void)SOLVER(state, request); // has told what went wrong
}
// Makes a plain function for one mode, so that the table can name it without a wrapper for each
// command.
template <int MODE>
void run(ENGINESTATE& state) {
  run(state, {.mode = MODE, .replaces = true});
}

// PICTURE as the model has its rows, PICTURE L lower triangular, PICTURE B 3 in three blocks.
void picture(ENGINESTATE& state) {
  RUNREQUEST request{.mode = RUN_PICTURE};
  SKIPCMDTOKEN(state);
  const char order = NEXTNONBLANK(state);
  if (order == 'L') request.mode = RUN_TRIANGULARPICTURE;
  if (order == 'B') {
    request.mode = RUN_BLOCKPICTURE;
    // Steps over the B to the number behind it. Without a number, blocks keeps the value that
    // RUNREQUEST gives it.
    ++state.io.CMDPOS;
    double blocks;
    if (GETCMDNUMBER(state, blocks)) request.blocks = int(std::min<double>(blocks, HUGECOUNT));
  }
  run(state, request);
}

template <int MODE>
void writeModelFile(ENGINESTATE& state) {
  if (!CHKMODELTEXT(state, true)) return;
  // Everything that can be refused is tested before the run, so that no work is done for a file
  // that can't be written. An empty name means that there is nothing to do.
  const std::string name = ASKFILENAME(state);
  if (!name.empty() && CANWRITEMODELFILE(state, name)) run(state, {.mode = MODE, .file = name});
}

void scenario(ENGINESTATE& state) {
  double number;
  if (!askNumber(state, "Scenario index? ", number)) return;
  // A small error of rounding is forgiven: 3.000001 is scenario 3, while 3.1 is disregarded. The
  // limit on the size comes before lround() and the conversion to int.
  if (std::fabs(number - std::round(number)) > 1e-5 || std::fabs(number) > HUGECOUNT) return disregard(state);
  run(state, {.mode = RUN_SCENARIO, .scenario = int(std::lround(number)), .replaces = true});
}

void go(ENGINESTATE& state) {
  CLRSTS(-1);
  run<RUN_SOLVE>(state);
}

template <bool ALL>
void solution(ENGINESTATE& state) {
  // One of the two is enough, primal values or duals; the report is refused when both are missing.
  if (!state.solution.SOLVALID && !state.solution.DUALSVALID) return refuse(state, MSG_NOTSOLVED);
  // The quoted heading has to be taken first, as GETCMDREST() hands out what is left behind it.
  std::string heading = GETCMDQUOTED(state), names = GETCMDREST(state);
  names.erase(0, names.find_first_not_of(' '));
  // For a string of blanks the search gives npos, and npos + 1 is 0, so an empty string stays
  // empty here.
  names.erase(names.find_last_not_of(' ') + 1);
  // With a heading of its own the report comes without the summary, and OUTSOL() is told to be
  // quiet about the rest.
  if (heading.empty()) RESULTSUMMARY(state);
  if (state.solution.SOLSTATUS != QS_NONE)
    OUTSOL(state, ALL, heading, names, heading.empty() ? OFSOLUTION : QUIET);
}

} // namespace

// A word here is the shortest form that counts as typed in full, and the first entry that fits
// wins. So a longer word must stand before one that it begins with: GENL before GEN, FREEZE before
// FREE. The place in the table is also the topic number that HELP passes on, so an entry that goes
// should leave a {} behind rather than move the others. Entry 0 is empty because places below 1
// mean that nothing was found. HELP and QUIT have no function; the command loop handles them.
const COMMAND CMDTABLE[] = {
    {},
    {"MODEL", INPUT, WHENHIDDEN | BEGINSTEXT, model},
    {"LOOK", DISPLAY, NEEDSMODEL, look},
    {"QUIT", QUITTING, WHENHIDDEN, nullptr},
    {"COM", INFORMATION, WHENHIDDEN, [](ENGINESTATE& state) { listCommands(state, false); }},
    {"CAT", INFORMATION, WHENHIDDEN, [](ENGINESTATE& state) { listCommands(state, true); }},
    {"TAKE", INPUT, WHENHIDDEN, DOTAKE},
    {"GO", SOLUTION, WHENHIDDEN, go},
    {"DEL", EDITING, WHENHIDDEN | NEEDSMODEL, del},
    {"EXT", EDITING, WHENHIDDEN, extend},
    {"ALT", EDITING, NEEDSMODEL, ALTER},
    {"DIV", FILEOUTPUT, WHENHIDDEN, divert},
    {"RVRT", FILEOUTPUT, WHENHIDDEN, DORVRT},
    {"REV", UNLISTED, WHENHIDDEN, DORVRT},
    {"TRACE", SETTINGS, 0, trace},
    {"EDIT", UNLISTED, 0, unsupported},
    {"SOLU", SOLUTION, WHENHIDDEN | NEEDSMODEL, solution<true>},
    {"NONZ", SOLUTION, WHENHIDDEN | NEEDSMODEL, solution<false>},
    {"SAVE", FILEOUTPUT, WHENHIDDEN | NEEDSMODEL, save},
    {"GENL", UNLISTED, 0, disregard},
    {"GEN", DISPLAY, 0, run<RUN_DISPLAY>},
    {"HELP", INFORMATION, WHENHIDDEN, nullptr},
    {"PAGE", SETTINGS, WHENHIDDEN, page},
    {"IPTOL", SETTINGS, WHENHIDDEN, iptol},
    {"RANGE", SOLUTION, WHENHIDDEN, DORANGE},
    {"TERS", SETTINGS, WHENHIDDEN, [](ENGINESTATE& state) { state.options.TERSEO = 1; }},
    {"VERB", SETTINGS, WHENHIDDEN, [](ENGINESTATE& state) { state.options.TERSEO = 0; }},
    {"BAT", SETTINGS, WHENHIDDEN, [](ENGINESTATE& state) { state.io.BATCHMODE = !state.io.BATCHMODE; }},
    {"MEM", INFORMATION, WHENHIDDEN, PRINTMEMSTATS},
    {"CLRMEM", OTHER, 0, [](ENGINESTATE& state) { INTMEM(*state.memory.WORKBASE, state); }},
    {"SMPS", FILEOUTPUT, 0, writeModelFile<RUN_EXPORTMPS>},
    {},
    {"PAUS", DISPLAY, WHENHIDDEN, pause},
    {"TIME", OTHER, WHENHIDDEN, elapsed},
    {"MIN", UNLISTED, WHENHIDDEN | BEGINSTEXT, lpModel},
    {"MAX", UNLISTED, WHENHIDDEN | BEGINSTEXT, lpModel},
    {"BIP", SETTINGS, WHENHIDDEN, DOBIP},
    {"WIDTH", SETTINGS, WHENHIDDEN, width},
    {"HMODEL", UNLISTED, WHENHIDDEN, hiddenModel<false>},
    {"HIDE", DISPLAY, WHENHIDDEN | NEEDSMODEL, HIDEMODEL},
    {"SET", SETTINGS, WHENHIDDEN, DOSET},
    {},
    {},
    {"FREEZE", SETTINGS, WHENHIDDEN, freeze},
    {},
    {"STATS", DISPLAY, 0, run<RUN_STATISTICS>},
    {"PICTURE", DISPLAY, 0, picture},
    {"RMPS", INPUT, WHENHIDDEN, readModelFile<FILE_MPS>},
    {"FRMPS", INPUT, WHENHIDDEN, readModelFile<FILE_MPS>},
    {"DBUID", SETTINGS, WHENHIDDEN, dbuid},
    {"DBPWD", SETTINGS, WHENHIDDEN, dbpwd},
    {"DEBUG", SOLUTION, WHENHIDDEN, run<RUN_DEBUG>},
    {"SMPI", FILEOUTPUT, 0, writeModelFile<RUN_EXPORTMPI>},
    {"INT", UNLISTED, WHENHIDDEN | NEEDSMODEL | BEGINSTEXT, lpDeclaration},
    {"GIN", UNLISTED, WHENHIDDEN | NEEDSMODEL | BEGINSTEXT, lpDeclaration},
    {"FREE", UNLISTED, WHENHIDDEN | NEEDSMODEL | BEGINSTEXT, lpDeclaration},
    {"SLB", UNLISTED, WHENHIDDEN | NEEDSMODEL | BEGINSTEXT, lpDeclaration},
    {"SUB", UNLISTED, WHENHIDDEN | NEEDSMODEL | BEGINSTEXT, lpDeclaration},
    {"APISET", SETTINGS, WHENHIDDEN, DOAPISET},
    {"DUAL", DISPLAY, NEEDSMODEL, run<RUN_DUAL>},
    {"VECTOR", DISPLAY, NEEDSMODEL, run<RUN_VECTORISED>},
    {"XDETEQ", DISPLAY, NEEDSMODEL, run<RUN_DETEQ>},
    {"SCENE", DISPLAY, NEEDSMODEL, scenario},
    {"RMPI", INPUT, WHENHIDDEN, readModelFile<FILE_MPI>},
    {"SHOWNL", DISPLAY, 0, run<RUN_NONLINEARROWS>},
    {"HEXT", UNLISTED, WHENHIDDEN, hiddenModel<true>},
    {"SLPF", FILEOUTPUT, 0, writeModelFile<RUN_EXPORTMPI>},
    {"RLPF", INPUT, 0, readModelFile<FILE_LP>},
    {"SOLVERLOG", FILEOUTPUT, WHENHIDDEN, DOSOLVERLOG},
    {"SOLVERPAR", FILEOUTPUT, WHENHIDDEN, DOPARAMFILE},
    {"LISTFIX", DISPLAY, 0, run<RUN_FIXEDVARIABLES>},
};
// This is the last place in the table, not the number of usable words: the empty entries between
// are counted.
const int NCOMMANDS = int(std::size(CMDTABLE)) - 1;

int FINDCOMMAND(const ENGINESTATE& state, bool& whole) {
  const IOSTATE& io = state.io;
  // CMDPOS must lie between 1 and one past the end of the line, or substr() throws.
  std::string_view input = std::string_view(io.CMDLINE).substr(io.CMDPOS - 1, io.CMDLEN - io.CMDPOS + 1);
  const std::string_view typed = input.substr(0, input.find(' '));
  int candidate = CMD_UNKNOWN;
  whole = false;
  for (int k = 1; k <= NCOMMANDS; ++k) {
    const std::string_view word = CMDTABLE[k].word;
    if (word.empty()) continue;
    // Letters behind the word are ignored here, so LOOKING finds LOOK and MODEL:MAX=X; finds
    // MODEL.
    if (typed.starts_with(word)) {
      whole = true;
      return k;
    }
    // An abbreviation has to fit one entry alone: PI finds PICTURE, but PA fits PAGE and PAUS and
    // is ambiguous. The search goes on after a candidate, since a later entry may fit in full.
    if (word.starts_with(typed)) candidate = candidate == CMD_UNKNOWN ? k : CMD_AMBIGUOUS;
  }
  return candidate;
}
