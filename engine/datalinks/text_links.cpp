/*
 * Sends the results of @TEXT statements to the screen or to a file, and reads a file's numbers
 * straight into the model's variables. Both forms of TEXTOUTPUT end in put; the one for items
 * first has its rows selected and turned into lines. TEXTINPUT checks its targets, reads the whole
 * file into a TEXTVALUES, and stores nothing unless the number of entries is exactly right, so a
 * failed statement leaves the variables as they were. Files opened for output are shared between
 * statements through FINDOPENFILE and ADDOPENFILE.
 */
#include "engine/datalinks/text_links.h"

#include <algorithm>
#include <utility>

#include "engine/core/files.h"
#include "engine/datalinks/text_values.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/output.h"

namespace {

enum OUTPUTFAILURE { CANNOTWRITE = 1 };
enum INPUTFAILURE {
  CANNOTOPEN = 2,
  CANNOTREAD = 3,
  BADARGUMENTS = 4,
  MIXEDPARENTS = 5,
  INVALIDINPUT = 9,
  WRONGCOUNT = 10,
  TOOMANYVALUES = 12,
};

// Writes to the screen or to the file, which it opens when no statement of the run has done so.
bool put(ENGINESTATE& state, const std::vector<std::string>& arguments, const std::string& text) {
  if (arguments.empty() || arguments[0].empty()) {
    const int width = std::exchange(state.options.LINLEN, HUGECOUNT);
    WRITELINEMODE(state, state.io.DIVERTFILE, text, false);
    state.options.LINLEN = width;
    PRINTB();
    return true;
  }
  const std::string& name = arguments[0];
  state.errors.MSGBUF = name;
  int unit = FINDOPENFILE(state, name);
  if (unit == 0) {
    // The A counts only here, where the file is opened; later statements go on in the open unit
    // whatever they ask for.
    const bool append =
        arguments.size() > 1 && (arguments[1].starts_with('A') || arguments[1].starts_with('a'));
    unit = FOPENC(state, name, append ? FILE_APPEND : FILE_WRITE);
    if (unit == 0) return false;
    ADDOPENFILE(state, unit);
  }
  return FPUTTEXT(state, unit, text);
}

} // namespace

int TEXTOUTPUT(WORKSPACE&, ENGINESTATE& state, const std::vector<std::string>& arguments,
               const std::string& text) {
  return put(state, arguments, text) ? 0 : CANNOTWRITE;
}

int TEXTOUTPUT(WORKSPACE& work, ENGINESTATE& state, const std::vector<std::string>& arguments,
               const std::vector<LISTITEM>& items) {
  LISTTABLE table;
  if (int status = SELECTLISTROWS(work, state, items, table)) {
    state.errors.ERRTEXT = state.errors.MSGBUF;
    return status;
  }
  std::string text;
  for (const std::string& line : LISTLINES(state, table)) text += line + '\n';
  return TEXTOUTPUT(work, state, arguments, text);
}

int TEXTINPUT(WORKSPACE& work, ENGINESTATE& state, const std::vector<std::string>& arguments,
              const std::vector<LINKTARGET>& targets) {
  if (arguments.size() != 1) return BADARGUMENTS;
  // A variable has the parent 0, so mixing variables with attributes, or attributes of two sets,
  // is refused below. There must be at least one target.
  auto parent = [&](const LINKTARGET& target) {
    return target.tag == TAG_ATTR ? ints(work, state, state.sets.ATTRSET)[target.number] : 0;
  };
  const int set = parent(targets[0]), columns = static_cast<int>(targets.size());
  for (const LINKTARGET& target : targets)
    if (parent(target) != set) return MIXEDPARENTS;
  const int members = set ? ints(work, state, state.sets.SETMEMBERCOUNT)[set] : 1;
  const int64_t required = int64_t(members) * columns;

  state.errors.MSGBUF = arguments[0];
  state.errors.ERRARG[2] = static_cast<int>(std::min<int64_t>(required, HUGECOUNT));
  TEXTVALUES found;
  switch (READTEXTFILEVALUES(state, arguments[0], {false}, state.errors.ERRARG[2], found)) {
  case 0: break;
  case 1: return CANNOTOPEN;
  case 2: return CANNOTREAD;
  case 5: return TOOMANYVALUES;
  default: return INVALIDINPUT;
  }
  // The reader itself stops with 5 at one entry too many, so this catches a file with too few.
  if (found.count != required) return WRONGCOUNT;

  auto value = reals(work, state, state.vars.VARVALUE);
  auto kind = ints(work, state, state.vars.VARSTATE), level = ints(work, state, state.vars.VARLEVEL);
  for (int i = 0; i < found.count; i++) {
    const LINKTARGET& target = targets[i % columns];
    int variable = target.number;
    if (set) {
      // Entries come member by member: with 2 attributes entry 5, counted from 0, is the second
      // attribute of member 5 / 2 + 1 = 3.
      const int place = variable - ints(work, state, state.sets.SETATTRSTART)[set] + 1;
      variable = MEMBERVARIABLE(work, state, set, i / columns + 1, place);
    }
    value[variable] = found.values[i];
    kind[variable] = VS_DATA;
    level[variable] = 0;
  }
  return 0;
}
