/*
 * Moves models between the engine and files in MPS, MPI or LP format. Reading has the solver
 * library load the file, turns the loaded model into statements and stores these as the model text
 * last, so a failure on the way leaves the old text alone. Writing starts from the generated model
 * in state.gen.QSMODEL and leaves the format to the library. Errors are raised where they are
 * found; the number handed back tells the caller which stage stopped.
 */
#include "engine/interchange/model_files.h"

#include <filesystem>

#include "engine/core/files.h"
#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/generator/solver_parameters.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/library_text.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/solver_model.h"
#include "engine/session/api_parameters.h"
#include "engine/session/diversion.h"
#include "engine/session/environment.h"
#include "engine/session/model_status.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"

namespace {

[[nodiscard]] int fail(ENGINESTATE& state, int message, int status) {
  ERRMSH(state, message);
  return status;
}

// Any kind other than MPS and MPI is read as LP. The library's code goes back unjudged, as convert
// sorts the causes.
[[nodiscard]] int readFile(ENGINESTATE& state, const std::string& name, int kind) {
  const int model = state.gen.QSMODEL;
  SETPANE0LOCK2(state, kind == FILE_MPS   ? "Loading MPS file ..."
                       : kind == FILE_MPI ? "Loading MPI file ..."
                                          : "Loading LP format file ...");
  const int code = kind == FILE_MPS   ? QSreadMPSFile(model, name.c_str(), 0)
                   : kind == FILE_MPI ? QSreadMPIFile(model, name.c_str())
                                      : QSreadLPFile(model, name.c_str());
  // Unlocked before anyone looks at the code, so a failed read doesn't keep the pane locked.
  SETPANE0UNLOCK("");
  return code;
}

// The enumeration counts on from 3, so NOFILE is 4, NOMEMORY 5 and LIBRARY 6, the numbers that
// LOADMPFILE hands on. They must keep in step with those of MODELTOTEXT, whose answer is returned
// unchanged.
[[nodiscard]] int convert(ENGINESTATE& state, const std::string& name, int kind, TEXTLINES& lines) {
  enum { NOLIBRARYMODEL = 1, BADFILE = 3, NOFILE, NOMEMORY, LIBRARY };
  OTHERMODEL other(state);
  if (const FAILURE failure = NEWSOLVERMODEL(state))
    return fail(state, failure, failure == MSG_NOLIBRARYMODEL ? NOLIBRARYMODEL : LIBRARY);
  SETSOLVERPARAMS(state);
  READAPIPARAMS(state);
  const int code = readFile(state, name, kind);
  if (code == persa::ERR_NOFILE || code == persa::ERR_OPEN) {
    state.errors.MSGBUF = name;
    return fail(state, MSG_NOFILE, NOFILE);
  }
  if (code == persa::ERR_MEMORY) return fail(state, MSG_NOMEMORY, NOMEMORY);
  if (code != 0) {
    constexpr int SHOWN = 200;
    char text[256] = "";
    LIBSURE("QSgetFileError", QSgetFileError(state.gen.QSMODEL, &state.errors.ERRARG[1], text));
    // The cut counts the four blanks too, so at most 196 characters of the library's text are
    // shown. For an LP file the message goes without that text.
    state.errors.ERRTEXT = kind == FILE_LP ? "" : ("    " + std::string(text)).substr(0, SHOWN);
    return fail(state, MSG_MODELFILE, BADFILE);
  }
  return MODELTOTEXT(state, lines, {}, true);
}
} // namespace

int LOADMPFILE(ENGINESTATE& state, const std::string& name, int kind) {
  constexpr int NOMEMORY = 5;
  TEXTLINES lines;
  if (const int status = convert(state, name, kind, lines)) return status;
  // The text is complete in `lines` before it replaces anything. A refusal to store it is reported
  // as status 5.
  return STOREMODELTEXT(state, lines) ? 0 : NOMEMORY;
}

void READMODELFILECMD(ENGINESTATE& state, int kind) {
  const std::string name = ASKFILENAME(state);
  state.io.CMDLEN = 0;
  if (!name.empty()) (void)LOADMPFILE(state, name, kind); // has told what went wrong
}

// A file that output is being diverted to is refused before CANWRITEFILE is asked. Both refusals
// raise the same message, with the name in MSGBUF.
bool CANWRITEMODELFILE(ENGINESTATE& state, const std::string& name) {
  if (DIVERTUNIT(state.io, name) == 0 && CANWRITEFILE(name)) return true;
  state.errors.MSGBUF = name;
  ERRMSH(state, MSG_NOFILE);
  return false;
}

namespace {
// For plan.mps the files are plan.SMPS, which lists the others, plan.CORE, plan.TIME and
// plan.STOC. The answer is the library's code, and also 0 when a file can't be written: that has
// been reported, and the caller must not raise a second message.
[[nodiscard]] int writeStochastic(ENGINESTATE& state, const std::string& name, int kind) {
  const int model = state.gen.QSMODEL;
  const std::string base = std::filesystem::path(name).replace_extension().string();
  const std::string files[] = {base + (kind == FILE_MPS ? ".SMPS" : ".SMPI"), base + ".CORE", base + ".TIME",
                               base + ".STOC"};
  // All four names are tested before the first file is opened, so one refusal stops the work with
  // no list begun.
  for (const std::string& file : files)
    if (!CANWRITEMODELFILE(state, file)) return 0;
  const char *core = files[1].c_str(), *time = files[2].c_str(), *stochastic = files[3].c_str();
  // The list is ready before the files are replaced that it names, and settled behind them.
  int unit = FOPENC(state, files[0], FILE_REPLACE);
  for (int i = 1; i <= 3; ++i) FPUTLINE(state, unit, "    " + files[i]);
  // If the list can't be flushed, the library isn't called at all and the failure counts as a
  // write error.
  const int code = !FLUSHC(state, unit) ? int{persa::ERR_WRITE}
                   : kind == FILE_MPS   ? QSwriteSMPSFile(model, core, time, stochastic, 0)
                                        : QSwriteSMPIFile(model, core, time, stochastic);
  // The list is discarded when the library fails, so no finished list names files that were not
  // completed.
  if (code != 0) return DISCARDFILE(state, unit), code;
  CLOSEOUTPUT(state, unit);
  if (state.options.TERSEO != 0) return 0;
  KEPT whole(state.options.LINLEN, HUGECOUNT);
  WRITELINE(state, state.io.DIVERTFILE, "SP model written to the following files:");
  for (const std::string& file : files) WRITELINE(state, state.io.DIVERTFILE, "    " + file);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  PRINTB();
  return 0;
}
} // namespace

void WRITEMODELFILE(ENGINESTATE& state, const std::string& name, int kind) {
  if (state.gen.NROWS <= 0 && state.gen.NVARS <= 0) return ERRMSH(state, EMPTYMESSAGE(state));
  // The library writes the names that its own model holds, so these are loaded before any file is
  // written.
  if (const FAILURE failure = LOADNAMES(state, state.options.RCMPSN)) return ERRMSH(state, failure);
  const int model = state.gen.QSMODEL;
  const std::string fixed = "Variables that are not here, as the model fixes their values: ";
  if (state.gen.NFIXED > 0)
    LIBSURE("QSsetRemark", QSsetRemark(model, (fixed + std::to_string(state.gen.NFIXED)).c_str()));
  int code = 0;
  if (state.stoch.SPMODE >= 0)
    code = writeStochastic(state, name, kind);
  else if (CANWRITEMODELFILE(state, name))
    code = kind == FILE_MPS ? QSwriteMPSFile(model, name.c_str(), 0) : QSwriteMPIFile(model, name.c_str());
  // After a refusal by CANWRITEMODELFILE the code is still 0, so nothing is reported twice.
  if (LIBFAILED(state, kind == FILE_MPS ? "QSwriteMPSFile" : "QSwriteMPIFile", code))
    ERRMSH(state, MSG_LIBRARY);
}
