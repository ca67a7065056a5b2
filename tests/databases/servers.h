// Database servers on sockets in a folder of their own. They end with the program that starts them, however
// it ends.
#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

class SERVERS {
public:
  SERVERS(); // sets ODBCINI; the data sources are called SQLite, PostgreSQL and MariaDB
  ~SERVERS();
  void stop();

  std::string folder;

private:
  pid_t start(const std::vector<std::string>& command, int endsignal);

  struct SERVER {
    pid_t process;
    int endsignal;
  };
  std::vector<SERVER> running_;
};
