/*
 * Starts a MariaDB and a PostgreSQL server in a new temporary folder and describes them, together
 * with an SQLite file, in an odbc.ini. The constructor waits for initdb but not for the servers to
 * accept connections, so users have to retry. The started processes are kept with the signal that
 * ends them; stop sends these signals and collects the processes, and the destructor then deletes
 * the folder.
 */
#include "tests/databases/servers.h"

#include <grp.h>
#include <pwd.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// The newest of PostgreSQL's programs; they are not on the path.
std::string postgres(const std::string& program) {
  fs::path newest;
  if (fs::exists("/usr/lib/postgresql"))
    for (const auto& version : fs::directory_iterator("/usr/lib/postgresql"))
      newest = std::max(newest, version.path());
  return newest / "bin" / program;
}

} // namespace

pid_t SERVERS::start(const std::vector<std::string>& command, int endsignal) {
  std::vector<char*> arguments;
  for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
  arguments.push_back(nullptr);
  const passwd* nobody = geteuid() == 0 ? getpwnam("nobody") : nullptr; // servers refuse to run as root
  // The parent's number is taken before the fork, so that the child can compare it later.
  const pid_t parent = getpid(), child = fork();
  if (child != 0) return child;

  // The groups come first, because after setuid the process may no longer change them.
  if (nobody && (setgroups(0, nullptr) || setgid(nobody->pw_gid) || setuid(nobody->pw_uid))) _exit(126);
  // This has to follow setuid, since a change of user clears the setting.
  prctl(PR_SET_PDEATHSIG, endsignal);
  // If the parent ended before prctl took effect, no signal would come any more; the child then
  // has another parent and gives up.
  if (getppid() != parent || chdir(folder.c_str()) != 0) _exit(126);
  if (!freopen("log", "a", stdout) || dup2(1, 2) < 0) _exit(126);
  setenv("HOME", folder.c_str(), 1);
  execvp(arguments[0], arguments.data());
  _exit(127);
}

SERVERS::SERVERS() : folder("/tmp/talmo-XXXXXX") {
  // mkdtemp writes the final name over the X's in folder itself.
  if (!mkdtemp(folder.data())) throw std::runtime_error("There is no folder for the servers");
  fs::create_directories(folder + "/maria/shop"); // to the server, a database
  // The folder belongs to root alone at first, but the servers run as nobody and must write in it.
  if (geteuid() == 0)
    for (const char* part : {"", "/maria", "/maria/shop"}) fs::permissions(folder + part, fs::perms::all);

  running_.push_back(
      {start({"/usr/sbin/mariadbd", "--no-defaults", "--datadir=" + folder + "/maria",
              "--socket=" + folder + "/maria.sock", "--skip-networking", "--skip-grant-tables",
              "--innodb-flush-method=nosync", "--innodb-log-file-size=8M", "--innodb-lock-wait-timeout=5"},
             SIGKILL),
       SIGKILL});
  const std::string data = folder + "/postgres";
  int status = -1;
  // The server needs a finished data folder, so initdb is awaited here.
  waitpid(start({postgres("initdb"), "-D", data, "-U", "talmo", "-A", "trust", "--no-sync"}, SIGKILL),
          &status, 0);
  if (status != 0) throw std::runtime_error("initdb has failed; see " + folder + "/log");
  // PostgreSQL takes the first line that fits, so anna's must stand before the one for all.
  std::ofstream(data + "/pg_hba.conf") << "local all anna scram-sha-256\nlocal all all trust\n";
  running_.push_back({start({postgres("postgres"), "-D", data, "-k", folder, "-c", "listen_addresses=", "-c",
                             "fsync=off", "-c", "lock_timeout=5000"},
                            SIGQUIT),
                      SIGQUIT});

  std::ofstream(folder + "/odbc.ini")
      << "[SQLite]\nDriver=SQLite3\nTimeout=5000\nDatabase=" << folder << "/shop.db\n"
      << "[PostgreSQL]\nDriver=PostgreSQL Unicode\nDatabase=postgres\nUsername=talmo\nServername=" << folder
      << "\n[MariaDB]\nDriver=MariaDB Unicode\nDatabase=shop\nUser=root\nSocket=" << folder
      << "/maria.sock\n";
  // The driver manager reads this variable, so it must be set before the first connection is made.
  setenv("ODBCINI", (folder + "/odbc.ini").c_str(), 1);
}

void SERVERS::stop() {
  // All signals go out before the first wait, so the servers shut down side by side.
  for (const SERVER& server : running_) kill(server.process, server.endsignal);
  for (const SERVER& server : running_) waitpid(server.process, nullptr, 0);
  running_.clear();
}

SERVERS::~SERVERS() {
  stop();
  fs::remove_all(folder);
}
