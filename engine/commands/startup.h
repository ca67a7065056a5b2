// The start and the end of a session.
#pragma once

#include <string_view>

struct ENGINESTATE;
struct WORKSPACE;

inline constexpr const char* TALMOVERSION = "15.0.1.9";

void INIT(ENGINESTATE& state);
// Files that variables of the environment name are found from where the program was started, also when it
// enters a model's folder later.
void ANCHORENVIRONMENT();
// A whole session: banner, configuration, work area, start-up script, command loop. 0: not enough memory.
int TALMO(ENGINESTATE& state, void* context);
// The same, the start-up script only if it is wanted. `done`: no error has ended the commands (BATCH).
[[nodiscard]] int RUNCOMMANDS(ENGINESTATE& state, void* context, bool startup, bool& done);
// The same, but instead of commands one model is solved and reported.
[[nodiscard]] int SOLVEMODEL(ENGINESTATE& state, void* context, std::string_view text, bool& solved);
// Its work area, as large as the configuration allows (false: not enough memory), and the release of
// everything.
[[nodiscard]] bool BEGINSESSION(WORKSPACE& work, ENGINESTATE& state);
void ENDSESSION(ENGINESTATE& state);

void WNDPARAM(ENGINESTATE& state); // the program has windows
void FREELIBRARY(ENGINESTATE& state);

// For programs around the engine; nothing here calls them.
int TALMHEAPSZ(ENGINESTATE& state, long long bytes); // words of memory allowed
int GETSCALARCLASS(ENGINESTATE& state,
                   std::string_view name); // VARSTATE, -1: no scalar variable
