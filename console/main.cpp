// The command-line program: a session of the engine on the terminal, on a script, or on one model.
#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>

#include "console/line_editor.h"
#include "engine/commands/startup.h"
#include "engine/core/files.h"
#include "engine/core/state.h"

namespace {

constexpr const char* HELP =
    "usage: talmo                 commands from the terminal or from standard input\n"
    "       talmo MODEL.tmt       solves a model and prints its report; the exit status is 0 when a "
    "solution\n"
    "                             was found\n"
    "       talmo SCRIPT.tms      runs the commands of a script; behind BATCH it ends at the first error, "
    "with\n"
    "                             exit status 1\n"
    "       talmo --help | --version\n"
    "\n"
    "Files that a model or a script names are looked for beside it. HELP lists the commands.\n";

int fail(const std::string& reason) {
  std::fprintf(stderr, "talmo: %s\n", reason.c_str());
  return 1;
}

// Whatever the file names stands beside it.
bool enterFolderOf(const std::filesystem::path& file) {
  return !file.has_parent_path() || chdir(file.parent_path().c_str()) == 0;
}

// A file of another program is no model as people write them; tells which command reads it.
void nameReader(const std::string& file) {
  constexpr struct {
    const char *ending, *command;
  } readers[] = {{".lp", "RLPF"}, {".mps", "RMPS"}, {".mpi", "RMPI"}};
  for (const auto& reader : readers)
    if (file.ends_with(reader.ending))
      std::fprintf(stderr,
                   "talmo: %s reads files that another program wrote: start talmo, type %s %s and GO\n",
                   reader.command, reader.command, file.c_str());
}

// A file that is opened mustn't take the place of a standard stream that the caller has closed.
void openStandardStreams() {
  int file;
  do file = open("/dev/null", O_RDWR);
  while (file >= 0 && file <= STDERR_FILENO);
  if (file >= 0) close(file);
}

} // namespace

int main(int count, char** arguments) {
  openStandardStreams();
  const std::string argument = count > 1 ? arguments[1] : "";
  if (count > 2 || (argument.starts_with("-") && argument != "--help" && argument != "--version"))
    return std::fputs(HELP, stderr), 2;
  if (argument == "--help") return std::fputs(HELP, stdout) < 0;
  if (argument == "--version") return std::printf("talmo %s\n", TALMOVERSION) < 0;

  ANCHORENVIRONMENT();
  std::string model;
  const bool isScript = argument.ends_with(".tms");
  if (count > 1) {
    std::ifstream file(argument, std::ios::binary);
    if (!isScript) std::getline(file, model, '\0'); // all of it, or there is a zero byte
    const bool isText = isScript ? !HOLDSZERO(argument) : !file || file.eof();
    DROPUTF8MARK(model);
    if (!file.is_open() || file.bad() || std::filesystem::is_directory(argument))
      return fail("cannot read " + argument);
    if (!isText)
      return fail(argument + " is no text file (the desktop program can save its models as text, too)");
    if (isScript && !READSCRIPT(argument)) return fail("cannot read " + argument);
    if (!enterFolderOf(argument)) return fail("cannot enter the folder of " + argument);
  }

  const bool isAttended = count == 1 && isatty(STDIN_FILENO);
  LISTENTOINTERRUPTS(!isAttended);
  EDITOR = &LINEEDITOR;
  auto state = std::make_unique<ENGINESTATE>();
  INIT(*state);
  state->host.ATTENDED = isAttended;
  bool done = false;
  const bool begun = count > 1 && !isScript ? SOLVEMODEL(*state, nullptr, model, done)
                                            : RUNCOMMANDS(*state, nullptr, count == 1, done);
  if (!begun) return fail("not enough memory");
  if (!done) nameReader(argument);
  if (std::fflush(stdout) != 0 || std::ferror(stdout)) return fail("the output could not be written");
  return !done;
}
