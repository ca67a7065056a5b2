// Two stacks: output diverted into files (DIVERT, RVRT) and command scripts being read (TAKE).
#pragma once

#include <string_view>

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// Sends report output to a file until the matching DORVRT. An empty name is asked for; a mode that begins
// with A or a appends. The caller raises the message; MSGBUF holds the name of a file that did not open.
FAILURE DODIVE(ENGINESTATE& state, std::string_view name, std::string_view mode);
// The unit of a diversion that goes to the file; 0: none. Opened twice, the file would lose text.
int DIVERTUNIT(const IOSTATE& io, std::string_view name);
void DORVRT(ENGINESTATE& state);

// Output goes to the host while this lives, whatever a script has diverted.
class SHOWNOUTPUT {
public:
  explicit SHOWNOUTPUT(IOSTATE& io);
  ~SHOWNOUTPUT();
  SHOWNOUTPUT(const SHOWNOUTPUT&) = delete;

private:
  IOSTATE& io_;
  int depth_; // with it
};

void DOTAKE(ENGINESTATE& state);
void CLOSETAKES(ENGINESTATE& state);

// Ends both, and the output of a program (DVRTOUT); nothing is open after it.
void CLOSEFILES(ENGINESTATE& state);
