/*
 * Collects solver parameters by number in state.options.APIPARAMS and hands them to the solver.
 * DOAPISET asks for number, type and value and passes them to SETAPIPARAM; CLEARAPIPARAMS empties
 * the list. A change of the list releases GENTEXT, so that the model is generated again.
 * READAPIPARAMS uses the handles QSENV and QSMODEL as they stand, so it belongs behind the making
 * of a model. It reads the parameter file first and applies the list after it, so a listed value
 * replaces one from the file.
 */
#include "engine/session/api_parameters.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/core/files.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "platform/numerics/formatted.h"

namespace {

constexpr const char* PARAMETERFILE = "PERSA.PAR";
constexpr int INTEGER = 0, REAL = 1;

// The word at the scan position; the position moves behind it.
std::string nextWord(ENGINESTATE& state) {
  const std::string& line = state.io.CMDLINE;
  NEXTNONBLANK(state);
  size_t first = state.io.CMDPOS - 1;
  // Without a blank behind the word, find gives npos and CMDLEN ends it. For "INT 5" with CMDPOS
  // 1, first is 0 and end is 3; CMDPOS becomes 4, the blank from which the next PROMPTREAD goes on
  // to "5".
  size_t end = std::min(line.find(' ', first), size_t(state.io.CMDLEN));
  state.io.CMDPOS = int(end) + 1;
  return first < end ? line.substr(first, end - first) : std::string();
}

// Asks until `accept` takes the answer; false for an empty one, and where nobody answers a second time.
template <class ACCEPT>
bool ask(ENGINESTATE& state, const char* prompt, int error, ACCEPT accept) {
  for (;;) {
    PROMPTREAD(state, prompt);
    if (state.io.CMDLEN < state.io.CMDPOS) return false;
    if (accept()) return true;
    ERRMSH(state, error);
    // Drops the rest of the refused line; PROMPTREAD would otherwise take its next word as the new
    // answer.
    state.io.CMDLEN = 0;
    if (!CANASKAGAIN(state)) return false;
  }
}

[[nodiscard]] bool readNumber(ENGINESTATE& state, double& value) {
  double sign = GETCMDSIGN(state);
  if (!GETCMDNUMBER(state, value)) return false;
  if (sign < 0) value = -value;
  return true;
}

bool isInteger(double value) {
  // The bound lets callers turn the value into an int; infinity equals its own floor and fails
  // only here.
  return value == std::floor(value) && std::fabs(value) <= HUGECOUNT;
}

} // namespace

void CLEARAPIPARAMS(ENGINESTATE& state) {
  if (!state.options.APIPARAMS.empty()) RLSBLK(state, state.text.GENTEXT);
  state.options.APIPARAMS.clear();
}

void SETAPIPARAM(ENGINESTATE& state, int id, int type, double value) {
  auto& list = state.options.APIPARAMS;
  // The number is the key: setting it again changes type and value in place, so the list holds one
  // entry for it.
  auto old = std::find_if(list.begin(), list.end(), [id](const APIPARAM& p) { return p.id == id; });
  if (old != list.end())
    *old = {id, type, value};
  else
    list.push_back({id, type, value});
  RLSBLK(state, state.text.GENTEXT); // the model has to be generated with it
}

void LISTAPIPARAMS(ENGINESTATE& state) {
  if (state.options.APIPARAMS.empty()) return;
  int unit = state.io.DIVERTFILE;
  WRITELINE(state, unit, " Custom Persa API Parameter Settings:");
  WRITEBLANKLINES(state, unit, 1);
  WRITELINE(state, unit, "   Index    Type           Value");
  for (const APIPARAM& p : state.options.APIPARAMS)
    WRITELINE(state, unit,
              p.type == INTEGER ? FORMATTED("%9d    int%17d", p.id, int(p.value))
                                : FORMATTED("%9d    double%18.6f", p.id, p.value));
}

void DOAPISET(ENGINESTATE& state) {
  int unit = state.io.DIVERTFILE;
  double id = 0, value = 0;
  int type = INTEGER;
  bool restored = false;

  bool asked = ask(state, "API Parameter ID? ", MSG_APIINDEX, [&] {
    int start = state.io.CMDPOS;
    if (readNumber(state, id)) {
      // Stored before the test because the error message needs it, and clamped because a double
      // beyond the range of int has no defined conversion.
      state.errors.ERRARG[1] = int(std::clamp<double>(id, -HUGECOUNT, HUGECOUNT));
      return isInteger(id) && id >= 1;
    }
    // readNumber may have moved behind a sign before it failed, so the word is read from the old
    // position.
    state.io.CMDPOS = start;
    return restored = nextWord(state) == "DEFAULT";
  });
  if (restored) {
    CLEARAPIPARAMS(state);
    WRITEAPART(state, unit, " Default Persa API parameter values restored.");
    return;
  }
  // An empty answer shows the list, and so does a refused one where no second question is
  // possible.
  if (!asked) {
    LISTAPIPARAMS(state);
    WRITEBLANKLINES(state, unit, 1);
    return;
  }
  if (!ask(state, "Int or Double? ", MSG_APITYPE, [&] {
        std::string word = nextWord(state);
        type = word == "INT" ? INTEGER : REAL;
        return word == "INT" || word == "DOUBLE";
      }))
    return;
  if (!ask(state, "Parameter value?", MSG_APIVALUE,
           [&] { return readNumber(state, value) && (type == REAL || isInteger(value)); }))
    return;
  // Reached only with three accepted answers; breaking off earlier leaves the list as it was.
  SETAPIPARAM(state, int(id), type, value);
  WRITEBLANKLINES(state, unit, 1);
  LISTAPIPARAMS(state);
  WRITEBLANKLINES(state, unit, 1);
}

void READAPIPARAMS(ENGINESTATE& state, bool telling) {
  int environment = state.gen.QSENV, model = state.gen.QSMODEL;
  if (FILEEXISTS(PARAMETERFILE)) {
    if (!state.options.PARFILESEEN && state.options.TERSEO < 2) {
      WRITELINE(state, state.io.DIVERTFILE, " Reading API parameters from: " + std::string(PARAMETERFILE));
      PRINTB();
    }
    state.options.PARFILESEEN = true;
    if (LIBFAILED(state, "QSreadModelParameter", QSreadModelParameter(model, PARAMETERFILE)) && telling)
      ERRMSH(state, MSG_LIBRARY);
  }
  for (const APIPARAM& p : state.options.APIPARAMS) {
    int whole = int(p.value);
    // Both calls are made for each parameter, and one success is enough: codes {7, 0} or {0, 7}
    // pass in silence, while {7, 7} is raised, with the model's code as the reason.
    int codes[] = {p.type == REAL ? QSsetEnvDouParameter(environment, p.id, p.value)
                                  : QSsetEnvIntParameter(environment, p.id, whole),
                   p.type == REAL ? QSsetModelDouParameter(model, p.id, p.value)
                                  : QSsetModelIntParameter(model, p.id, whole)};
    if (codes[0] == 0 || codes[1] == 0 || !telling) continue;
    state.errors.ERRARG[1] = p.id;
    state.errors.ERRARG[2] = p.type;
    state.errors.ERRARG[3] = whole;
    state.errors.ERRVALUE[1] = p.value;
    ERRMSH(state, MSG_APINOTSET);
    NOTELIBFAILURE(state, "QSset*Parameter", codes[1]);
    ERRMSH(state, MSG_LIBRARY);
  }
}

void SETSTABILITYFLAG(ENGINESTATE& state, bool running) {
  // While this is set, readFromHost in input.cpp opens no dialog for a prompt. The library gets
  // the opposite value, so both have to change together.
  state.io.STABILITYFLAG = running;
  SETTALMOSTABILITYFLAG(!running);
}
