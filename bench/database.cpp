// Times databases of each kind, on servers that it starts: reading 1,000,000 numbers and writing 10,000. Then
// talmo and glpsol (glpk-utils) read the same table into a model, and talmo and Python change a column of it.
//
//   bin/bench_database bin/talmo
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <thread>

#include "platform/database/database.h"
#include "platform/database/statement.h"
#include "tests/databases/servers.h"

namespace {

// The least of five runs, which others on the machine disturb.
double seconds(const std::function<bool()>& work) {
  double least = 1e9;
  for (int run = 0; run < 5; ++run) {
    const auto start = std::chrono::steady_clock::now();
    // A failed run ends the measurement, and its -1 shows up in the printed table as a negative
    // time.
    if (!work()) return -1;
    least = std::min(least, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
  return least;
}

void fill(const char* source) {
  CONNECTION connection;
  connection.source = source;
  // A refused connection throws FAILURE and leaves the handle unset, so the loop tries again after
  // a tenth of a second until the server answers.
  while (!connection.handle) // while the server starts
    try {
      connection.open();
    } catch (const FAILURE&) {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
  auto run = [&](const std::string& sql) { STATEMENT(connection).run(sql); };
  // Doubles the table with each insert by copying its rows with shifted IDs, which takes far fewer
  // statements than single rows would. For 10,000 rows, have goes 1, 2, 4 up to 8192, and the
  // where clause lets the last of the 14 inserts add only IDs 8193 to 10000. The IDs thus run from
  // 1 to rows without gaps or duplicates.
  auto make = [&](const std::string& table, int rows) {
    run("create table " + table + "( ID integer primary key, NAME varchar(20), AMOUNT double precision)");
    run("insert into " + table + " values (1, 'N1', 0.37)");
    for (int have = 1; have < rows; have *= 2) {
      const std::string id = "ID + " + std::to_string(have);
      // MariaDB reads || as a logical or by default, so it needs concat. The parentheses matter in
      // SQLite, where || binds tighter than +.
      run("insert into " + table + " select " + id + ", " +
          (connection.system == "MariaDB" ? "concat( 'N', " + id + ")" : "'N' || (" + id + ")") +
          ", 0.37 * (" + id + ") from " + table + " where " + id + " <= " + std::to_string(rows));
    }
  };
  // LARGE is for the reading test, MIDDLE for the models and SMALL for the writing test.
  make("LARGE", 1'000'000);
  make("MIDDLE", 100'000);
  make("SMALL", 10'000);
}

// Processor seconds and megabytes of a program.
void compare(const char* name, const std::string& folder, const std::string& command) {
  double least = 1e9;
  long megabytes = 0;
  for (int run = 0; run < 5; ++run) {
    // The child must leave through _exit: a return would run this program's own cleanup a second
    // time, with its copies of the output buffers and of the objects in main.
    const pid_t child = fork();
    if (child == 0) {
      if (chdir(folder.c_str()) != 0) _exit(1);
      // With exec the shell turns into the command itself, so the usage that wait4 reports is that
      // of the measured program and not of a shell around it.
      execl("/bin/sh", "sh", "-c", ("exec " + command + " >output 2>&1").c_str(), nullptr);
      _exit(127);
    }
    int status;
    rusage used;
    wait4(child, &status, 0, &used);
    // A program may report an error in its output and still end with status 0, so the output is
    // searched too; grep gives 0 when it finds the words.
    if (status != 0 || std::system(("grep -q 'Error Code' " + folder + "/output").c_str()) == 0)
      return static_cast<void>(std::printf("%-12s has failed\n", name));
    auto time = [](const timeval& part) { return part.tv_sec + part.tv_usec * 1e-6; };
    // User and system time together leave out the time spent waiting. The memory below is the peak
    // of the latest run, which Linux gives in kilobytes.
    least = std::min(least, time(used.ru_utime) + time(used.ru_stime));
    megabytes = used.ru_maxrss / 1024;
  }
  std::printf("%-12s%8.2f s%8ld MB\n", name, least, megabytes);
}

void compareModels(const std::string& folder, const std::string& program) {
  std::filesystem::create_directory(folder);
  // The stream is a temporary that closes at the end of its statement, so the file is complete
  // before a program reads it.
  std::ofstream(folder + "/model.tms")
      << "MODEL:\nSETS: P: X; ENDSETS\nDATA: P, X = @ODBC( 'SQLite', 'MIDDLE', 'NAME', 'AMOUNT'); ENDDATA\n"
         "MIN = Y; Y >= @SUM( P: X);\nEND\nGO\n";
  std::ofstream(folder + "/model.mod")
      << "set P; param x{P};\n"
         "table t IN \"ODBC\" \"DSN=SQLite\" \"SELECT NAME, AMOUNT FROM MIDDLE\": P <- [NAME], x ~ AMOUNT;\n"
         "var y >= 0; s.t. c: y >= sum{p in P} x[p]; minimize z: y; solve; end;\n";
  // It asks for another driver manager, whose calls are the same.
  std::filesystem::create_symlink("/usr/lib/x86_64-linux-gnu/libodbc.so.2", folder + "/libiodbc.so");
  std::puts("read 100,000 rows into a model and solve it");
  compare("talmo", folder, program + " model.tms");
  // The dot is the folder that compare changes into, where the link to the driver manager lies.
  // The assignment goes through env because compare puts exec in front, and exec takes a command.
  compare("glpsol", folder, "env LD_LIBRARY_PATH=. glpsol -m model.mod");

  // Both programs add ID to AMOUNT and write it back, so the column grows with each run: row 1
  // goes from 0.37 to 1.37 in the first. The number of rows stays the same, and so does the work.
  std::ofstream(folder + "/change.tms")
      << "MODEL:\nSETS: P: K, X; ENDSETS\n"
         "DATA: P, K, X = @ODBC( 'SQLite', 'MIDDLE', 'NAME', 'ID', 'AMOUNT'); ENDDATA\n"
         "CALC: @FOR( P: X = X + K); @ODBC( 'SQLite', 'MIDDLE', 'AMOUNT') = X; ENDCALC\nEND\nGO\n";
  // The path to the database is relative, so the folder must lie directly inside that of the
  // servers.
  std::ofstream(folder + "/change.py")
      << "import sqlite3\n"
         "base = sqlite3.connect('../shop.db')\n"
         "rows = base.execute('SELECT NAME, ID, AMOUNT FROM MIDDLE').fetchall()\n"
         "base.executemany('UPDATE MIDDLE SET AMOUNT = ? WHERE ID = ?', [(x + k, k) for _, k, x in rows])\n"
         "base.commit()\n";
  std::puts("\nread names and two columns of 100,000 rows, write one");
  compare("talmo", folder, program + " change.tms");
  compare("python3", folder, "python3 change.py");
}

} // namespace

int main(int count, char** arguments) {
  if (count != 2) return std::puts("usage: bench_database TALMO"), 2;
  SERVERS servers;
  const char* const SOURCES[] = {"SQLite", "PostgreSQL", "MariaDB"};
  for (const char* source : SOURCES) fill(source);
  // First, while this program is small: what it takes is counted in the programs that it starts.
  compareModels(servers.folder + "/models", std::filesystem::absolute(arguments[1]));

  std::puts("\n            read 1,000,000  write 10,000");
  for (const char* source : SOURCES) {
    DATABASE database;
    std::vector<CELL> cells;
    if (!database.open(source, "", "")) return std::puts(database.error().c_str()), 1;
    const double reading = seconds([&] { return database.read("LARGE", {"AMOUNT"}, cells); });
    // SMALL has 10,000 rows, so only that many of the cells just read are kept for writing.
    cells.resize(10'000);
    const double writing = seconds([&] {
      int64_t rows;
      // Changes the numbers before each run, so that no run writes the values that the run before
      // it has just stored.
      for (CELL& cell : cells) cell.number += 1;
      return database.write("SMALL", {"AMOUNT"}, cells, false, rows);
    });
    std::printf("%-12s%12.2f s%12.2f s\n", source, reading, writing);
  }
}
