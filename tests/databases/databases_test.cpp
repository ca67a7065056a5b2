// The same behaviour is asked of every kind of database.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <thread>

#include "platform/database/database.h"
#include "platform/database/statement.h"
#include "tests/databases/servers.h"

namespace {

// Points to an object in main, which is set before the tests run and outlives them.
SERVERS* servers;
// An absolute path, since session changes the folder before it starts the program.
std::string program; // talmo

std::string contents(const std::filesystem::path& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return text.str();
}

// What the program prints when it runs a script in a folder of its own.
std::string session(const std::string& script) {
  // The folder is shared by successive calls; script and output are overwritten each time.
  const std::string folder = servers->folder + "/session";
  std::filesystem::create_directory(folder);
  std::ofstream(folder + "/script.tms") << script;
  const std::string command = "cd " + folder + " && '" + program + "' script.tms >output 2>&1";
  // A failed run is recorded but does not stop the test, so the caller can still show the output.
  EXPECT_EQ(std::system(command.c_str()), 0);
  return contents(folder + "/output");
}

// Gives every test a fresh table PROD and two ways to it: connection prepares and inspects the
// tables with plain SQL, database is the object under test. The parameter is the name of an ODBC
// data source.
class Databases : public testing::TestWithParam<const char*> {
protected:
  void SetUp() override {
    connection.source = GetParam();
    // The handle stays null until open succeeds. With 200 pauses of 100 milliseconds a server has
    // some 20 seconds to come up; after that the last message is reported.
    for (int attempts = 200; !connection.handle; --attempts) // while a server starts
      try {
        connection.open();
      } catch (const FAILURE& failure) {
        ASSERT_GT(attempts, 0) << failure.text;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
      }
    // The index tempts a database to read PRICE in another order than the rest.
    for (const char* sql :
         {"drop table if exists PROD",
          "create table PROD( PROD varchar(20) primary key, PRICE double precision, "
          "MAXIMUM double precision, MAKE double precision check( MAKE >= 0), PIECES integer)",
          "create index I on PROD( PRICE)",
          "insert into PROD values ('SAW',3,4,0,0), ('AXE',5,6,0,0), ('BOLT',4,9,0,0)"})
      run(sql);
    ASSERT_TRUE(database.open(GetParam(), "", "")) << database.error();
  }

  // The statement is a temporary, so its result is released before the next one runs.
  void run(const std::string& sql) { STATEMENT(connection).run(sql); }

  // The fields of all rows.
  std::string rows(const std::string& sql) {
    // Rows are not marked off from each other: two rows of two fields give four words. A null is
    // shown as a minus sign.
    STATEMENT found(connection);
    found.run(sql);
    std::string text, field;
    while (found.next())
      for (int i = 0, count = found.columns(); i < count; ++i)
        text += (text.empty() ? "" : " ") + (found.read(i, field) ? field : "-");
    return text;
  }

  std::string read(const std::string& table, const std::vector<std::string>& columns) {
    std::vector<CELL> cells;
    // An error takes the place of the values, so a test can compare either with one expected text.
    if (!database.read(table, columns, cells)) return database.error();
    std::ostringstream text;
    for (const CELL& cell : cells) {
      // The first cell is known by its address, not by an empty text so far; an empty text in
      // front therefore still gets its separator behind it.
      text << (&cell == &cells[0] ? "" : " ");
      cell.kind == CELL::NUMBER ? text << cell.number : text << (cell.kind == CELL::TEXT ? cell.text : "-");
    }
    return text.str();
  }

  // Writes to PROD row by row, one cell for each column named. The result is the number of rows
  // the table has, which can differ from the number of rows given, or else the error message.
  std::string write(const std::vector<std::string>& columns, const std::vector<CELL>& cells,
                    bool clear = false) {
    int64_t count = 0;
    return database.write("PROD", columns, cells, clear, count) ? std::to_string(count) : database.error();
  }

  // SQLite differs in the order of rows, in how it shows real numbers and in taking fractions in
  // integer columns.
  bool sqlite() const { return connection.system == "SQLite"; }

  CONNECTION connection; // somebody else's
  DATABASE database;
};

// The best plan makes 6 AXE at 5 and, with what is left of 12, 6 BOLT at 4: 30 + 24 = 54. SAW has
// the lowest price and gets nothing.
TEST_P(Databases, GiveAPlanItsDataAndTakeItsAnswer) {
  std::string model =
      "MODEL:\n"
      "SETS: PROD /@ODBC( 'SHOP')/: PRICE, MAXIMUM, MAKE; ENDSETS\n"
      "DATA: PRICE = @ODBC( 'SHOP'); MAXIMUM = @ODBC( 'SHOP'); @ODBC( 'SHOP') = MAKE; ENDDATA\n"
      "MAX = @SUM( PROD: PRICE*MAKE); @SUM( PROD: MAKE) <= 12; @FOR( PROD: MAKE <= MAXIMUM);\n"
      "END\nGO\n";
  // This ends because no source name contains SHOP.
  for (size_t at; (at = model.find("SHOP")) != model.npos;) model.replace(at, 4, GetParam());
  const std::string output = session(model);
  EXPECT_NE(output.find("Objective value:                              54.00000"), output.npos) << output;
  EXPECT_EQ(rows("select PROD, MAKE from PROD order by PROD"),
            sqlite() ? "AXE 6.0 BOLT 6.0 SAW 0.0" : "AXE 6 BOLT 6 SAW 0");
}

TEST_P(Databases, LeaveOutRowsWithoutAName) {
  run("drop table if exists GAPS");
  run("create table GAPS( ID integer primary key, NAME varchar(20), PRICE integer, MAKE integer)");
  run("insert into GAPS values (1, null, 9, 8), (2, 'x', 3, 0), (3, null, null, 8), (4, '007', 5, 0)");
  const std::string source = "@ODBC( '" + std::string(GetParam()) + "', 'GAPS', ";
  const std::string output =
      session("MODEL:\nSETS: S/ " + source + "'NAME')/: PRICE, MAKE; ENDSETS\nDATA: PRICE = " + source +
              "'PRICE'); " + source +
              "'MAKE') = MAKE; ENDDATA\nMIN = @SUM( S: MAKE); @FOR( S: MAKE >= PRICE);\n" + "END\nGO\n");
  // Rows 1 and 3 have no name and keep their 8. The prices must skip the same rows as the names: x
  // gets 3 and 007 gets 5, not the 9 of row 1.
  EXPECT_EQ(rows("select MAKE from GAPS order by ID"), "8 3 8 5") << output;
}

TEST_P(Databases, KeepColumnsTogether) {
  const bool inserted = sqlite(); // rows come as they were inserted, elsewhere by their key
  EXPECT_EQ(read("PROD", {"PROD"}), inserted ? "SAW AXE BOLT" : "AXE BOLT SAW");
  // Column names are matched whatever their case. Read by the index on PRICE, the rows would come
  // as SAW, BOLT, AXE instead.
  EXPECT_EQ(read("PROD", {"price", "Maximum"}), inserted ? "3 4 5 6 4 9" : "5 6 4 9 3 4");
  run("insert into PROD values ('ZINC',1,1,1,1)"); // comes last
  EXPECT_EQ(read("PROD", {"MAXIMUM"}), inserted ? "4 6 9 1" : "6 9 4 1");

  // One row goes and one comes, so the number of rows stays four and cannot reveal the change.
  // ADZE even takes the place of AXE in the order of the key.
  run("delete from PROD where PROD = 'AXE'");
  run("insert into PROD values ('ADZE',2,2,2,2)");
  const std::string changed = "The rows of table PROD have changed since they were read";
  EXPECT_EQ(read("PROD", {"PRICE"}), changed);
  EXPECT_EQ(write({"MAKE"}, {7.0, 7.0, 7.0}), changed);
  // The refused write has left no 7 behind.
  EXPECT_EQ(rows("select count(*) from PROD where MAKE = 7"), "0");
}

TEST_P(Databases, WriteAllOrNothing) {
  const double third = 1.0 / 3;
  // Two rows are given for three: the first two rows are changed and the third keeps its zeros.
  // One third must come back bit for bit, and 2.9999999999 arrives in the integer column as 3.
  EXPECT_EQ(write({"MAKE", "PIECES"}, {third, 2.9999999999, 2.0, 4.0}), "3");
  std::vector<CELL> cells;
  ASSERT_TRUE(database.read("PROD", {"MAKE", "PIECES"}, cells));
  EXPECT_EQ(cells, (std::vector<CELL>{third, 3.0, 2.0, 4.0, 0.0, 0.0}));

  const std::string before = rows("select * from PROD order by PROD");
  // Four values do not fit three rows. The call returns 3, from which a caller can tell, and the
  // comparison with before shows that nothing was written.
  EXPECT_EQ(write({"MAKE"}, {5.0, 5.0, 5.0, 5.0}), "3");    // too few rows
  // The check on MAKE refuses only the third value, so the first two have to be taken back. A text
  // of more than ten characters cannot be a count.
  EXPECT_GT(write({"MAKE"}, {5.0, 5.0, -5.0}).size(), 10u); // the database's own message
  // Both spellings mean the same column, which could hold only one of the two values.
  EXPECT_NE(write({"MAKE", "make"}, {5.0, 6.0}).find("would be written twice"), std::string::npos);
  if (!sqlite()) {
    EXPECT_NE(write({"PIECES"}, {5.0, 2.7}).find("takes whole numbers only"), std::string::npos);
  }
  EXPECT_EQ(rows("select * from PROD order by PROD"), before);

  // With clear set, the rows beyond the given values become null instead of keeping what they had.
  EXPECT_EQ(write({"PIECES"}, {8.0}, true), "3");
  EXPECT_EQ(read("PROD", {"PIECES"}), "8 - -");
}

TEST_P(Databases, DoNotWaitForEver) {
  // The update stays uncommitted and holds its locks while write runs in the same thread. Nobody
  // could release them meanwhile, so write has to give up by itself with an error.
  connection.setCommits(false);
  run("update PROD set MAKE = 8");
  EXPECT_GT(write({"MAKE"}, {1.0, 2.0, 3.0}).size(), 10u);
  // Committing again by itself ends the open transaction and keeps its update, hence the 8 in
  // every row.
  connection.setCommits(true);
  EXPECT_EQ(read("PROD", {"MAKE"}), "8 8 8");
}

TEST_P(Databases, TakeTurns) {
  // While one writes the others wait for five seconds only, however busy the machine is. MariaDB's rows are
  // written one by one.
  constexpr int TIMES = 3;
  const int count = connection.countsChanges ? 50 : 1000;
  // One transaction for all the insertions is much quicker than one for each. It has to end before
  // the threads start, or they would wait for its locks.
  connection.setCommits(false);
  run("delete from PROD");
  for (int i = 0; i < count; ++i) run("insert into PROD( PROD) values ('P" + std::to_string(i) + "')");
  connection.setCommits(true);
  std::vector<std::thread> programs;
  for (const char* column : {"PRICE", "MAXIMUM", "PIECES"})
    programs.emplace_back([&, column] {
      // Each thread has a connection of its own. The column is captured by value because the loop
      // goes on to the next one; the rest is captured by reference and lives until the threads are
      // joined.
      DATABASE own;
      int64_t written;
      ASSERT_TRUE(own.open(GetParam(), "", "")) << own.error();
      for (int i = 1; i <= TIMES; ++i)
        EXPECT_TRUE(own.write("PROD", {column}, std::vector<CELL>(count, 1.0 * i), false, written))
            << own.error();
    });
  for (std::thread& program : programs) program.join();
  // The writers change different columns of the same rows. Each column must end with the value of
  // its last round, 3, so no writer may put back old values of the others.
  EXPECT_EQ(rows("select count(*) from PROD where PRICE = 3 and MAXIMUM = 3 and PIECES = 3"),
            std::to_string(count));
}

TEST_P(Databases, FindRowsByAnyKey) {
  run("drop table if exists STOCK");
  run("create table STOCK( SITE char(5), PART bigint, BAY decimal(6,2), AMOUNT integer, primary key( SITE, "
      "PART, BAY))");
  // The two large parts are 2 to the power of 53 and one more, which a double cannot tell apart. A
  // key passed on as a double would hit the wrong row.
  run("insert into STOCK values ('N', 9007199254740993, 1.50, 1), ('N', 9007199254740992, 1.50, 2), "
      "('N', 9007199254740992, 2.25, 3)");
  int64_t count;
  ASSERT_TRUE(database.write("STOCK", {"AMOUNT"}, {10.0, 20.0, 30.0}, false, count)) << database.error();
  // By key, the rows get 10, 20 and 30 in this order. SQLite goes by insertion, so the row
  // inserted first, which has the largest key, gets 10 and comes last here.
  EXPECT_EQ(rows("select AMOUNT from STOCK order by SITE, PART, BAY"), sqlite() ? "20 30 10" : "10 20 30");
  // All 16 digits show that the value came as a text; a number would be printed with six digits.
  EXPECT_EQ(read("STOCK", {"PART"}).substr(0, 16), sqlite() ? "9007199254740993" : "9007199254740992");

  run("drop table if exists LOOSE");
  run("create table LOOSE( A integer, B integer)");
  run("insert into LOOSE values (2, 1), (1, 2)");
  run("create index J on LOOSE( A)");
  // Without a key, two separate reads must still agree on the order. Taken from the index J, A
  // would come as 1 2 and no longer fit B.
  EXPECT_EQ(read("LOOSE", {"A"}) + ", " + read("LOOSE", {"B"}), "2 1, 1 2");
  if (!sqlite()) {
    // Without a key there is nothing to name a single row by, so the write is refused.
    EXPECT_FALSE(database.write("LOOSE", {"A"}, {5.0}, false, count));
    EXPECT_EQ(database.error(), "Table LOOSE has no primary key");
  }
}

TEST_P(Databases, ReadTextsOfAnyLength) {
  run("drop table if exists NOTES");
  run("create table NOTES( ID integer primary key, NOTE text, AMOUNT integer)");
  const std::string fitting(63, 'x'), longer(64, 'y'), longest(5000, 'z');
  run("insert into NOTES values (1, '" + fitting + "', 1), (2, '" + longer + "', 2), (3, null, null), (4, '" +
      longest + "', 4), (5, '', 5)");
  // A null and an empty text stay different: row 3 gives two minus signs, row 5 nothing between
  // two blanks.
  EXPECT_EQ(read("NOTES", {"NOTE", "AMOUNT"}), fitting + " 1 " + longer + " 2 - - " + longest + " 4  5");
}

TEST_P(Databases, TakeYesAndNoForNumbers) {
  // MariaDB gets a bit column, the others a boolean one; both must be read and written as 0 and 1.
  const bool bits = connection.countsChanges;
  run("drop table if exists OPEN");
  run(std::string("create table OPEN( ID integer primary key, YES ") + (bits ? "bit(1))" : "boolean)"));
  run(std::string("insert into OPEN values (1, true), (2, false)"));
  EXPECT_EQ(read("OPEN", {"YES"}), "1 0");
  int64_t count;
  EXPECT_TRUE(database.write("OPEN", {"YES"}, {0.0, 1.0}, false, count)) << database.error();
  EXPECT_EQ(read("OPEN", {"YES"}), "0 1");
}

TEST_P(Databases, NeverRunNames) {
  const std::string& quote = connection.quote;
  // The names contain the quotes of the databases, a comma, a dot and the end of a statement; they
  // must be taken as plain names throughout.
  const std::string table = "we\"ird'`; drop table PROD; --", column = "a' \"b`, c.d";
  auto quoted = [&](std::string name) {
    // Doubles each quote inside the name. The step of 2 passes over both the inserted quote and
    // the old one; a smaller step would find the same quote for ever.
    for (size_t at = 0; (at = name.find(quote, at)) != name.npos; at += 2) name.insert(at, quote);
    return quote + name + quote;
  };
  run("drop table if exists " + quoted(table));
  run("create table " + quoted(table) + "( ID integer primary key, " + quoted(column) + " integer)");
  run("insert into " + quoted(table) + " values (1, 11), (2, 22)");
  EXPECT_EQ(read(table, {column}), "11 22");
  int64_t count;
  EXPECT_TRUE(database.write(table, {column}, {5.0, 6.0}, false, count)) << database.error();
  EXPECT_EQ(rows("select * from " + quoted(table)), "1 5 2 6");

  EXPECT_EQ(read("PROD; drop table PROD", {"PRICE"}), "There is no table PROD; drop table PROD");
  EXPECT_EQ(read("PROD", {"1; drop table PROD"}), "Table PROD has no column 1; drop table PROD");
  // In the catalogue functions of ODBC an underscore can stand for any character, so PR_D could
  // match PROD by mistake.
  EXPECT_EQ(read("PR_D", {"PRICE"}), "There is no table PR_D");
  // The key now holds a quote itself, and write must still find the row by it.
  run("update PROD set PROD = 'x''; drop' where PROD = 'AXE'");
  EXPECT_EQ(write({"MAKE"}, {1.0, 2.0, 3.0}), "3");
  // A source name must not bring further connection settings with it.
  EXPECT_FALSE(DATABASE().open(GetParam() + std::string(";Database=other"), "", ""));
}

INSTANTIATE_TEST_SUITE_P(Each, Databases, testing::Values("SQLite", "PostgreSQL", "MariaDB"),
                         [](const auto& info) { return std::string(info.param); });

// Adds a way to cut connections, which needs a server; SQLite has none and is left out of the
// instances.
class Servers : public Databases {
protected:
  // Ends the connection of database but spares the one that runs the query. For PostgreSQL only
  // client connections are chosen, so that the server's own processes go on.
  void endOtherConnections() {
    const bool postgres = connection.system == "PostgreSQL";
    std::istringstream others(rows(postgres
                                       ? "select pid from pg_stat_activity where pid <> pg_backend_pid() "
                                         "and backend_type = 'client backend'"
                                       : "select id from information_schema.processlist "
                                         "where id <> connection_id()"));
    for (std::string id; others >> id;)
      run(postgres ? "select pg_terminate_backend( " + id + ")" : "kill " + id);
  }
};

TEST_P(Servers, AreAskedAgainWhenTheyHaveHungUp) {
  // This read comes before the cut, so the write below needs both a new connection and the rows
  // known from the old one.
  EXPECT_EQ(read("PROD", {"PRICE"}), "5 4 3");
  endOtherConnections();
  EXPECT_EQ(write({"MAKE"}, {1.0, 2.0, 3.0}), "3");
  EXPECT_EQ(read("PROD", {"PRICE", "MAKE"}), "5 1 4 2 3 3");
}

INSTANTIATE_TEST_SUITE_P(Each, Servers, testing::Values("PostgreSQL", "MariaDB"),
                         [](const auto& info) { return std::string(info.param); });

class Logins : public Servers {};

// Runs the program with a right and a wrong password while ECHOIN and TRACE are set, and looks for
// the password in the output.
TEST_P(Logins, ShowNoPassword) {
  run("create role anna login password 'Geheim77'");
  run("grant all on PROD to anna");
  const std::string model = "MODEL:\nSETS: PROD/ @ODBC( 'PostgreSQL')/: MAKE; ENDSETS\n"
                            "DATA: MAKE = 7; @ODBC( 'PostgreSQL') = MAKE; ENDDATA\nEND\nGO\n";
  const std::string script = "SET ECHOIN 1\nTRACE 5\nDBUID anna\nDBPWD ";
  for (const char* password : {"Geheim77", "Falsch88"}) {
    const std::string output = session(script + password + "\n" + model);
    // The first letter tells the right password from the wrong one: only the right one leads to an
    // export, the other to error 38.
    EXPECT_EQ(output.find("Export Summary") != output.npos, password[0] == 'G') << output;
    EXPECT_EQ(output.find("Error Code:   38") != output.npos, password[0] == 'F') << output;
    EXPECT_EQ(output.find(password), output.npos) << output;
  }

  // Who may no longer come in has changed nothing.
  ASSERT_TRUE(database.open("PostgreSQL", "anna", "Geheim77")) << database.error();
  EXPECT_EQ(read("PROD", {"MAKE"}), "7 7 7");
  // The role can no longer log in, and the connection it had is cut. The write must fail with a
  // message that does not show the password.
  run("alter role anna nologin");
  endOtherConnections();
  const std::string error = write({"MAKE"}, {1.0, 2.0, 3.0});
  EXPECT_GT(error.size(), 10u);
  EXPECT_EQ(error.find("Geheim77"), error.npos);
  EXPECT_EQ(rows("select MAKE from PROD"), "7 7 7");
}

// Only PostgreSQL is set up to ask anna for a password; everybody else gets in without one.
INSTANTIATE_TEST_SUITE_P(One, Logins, testing::Values("PostgreSQL"));

} // namespace

int main(int count, char** arguments) {
  // Takes GoogleTest's own options out of the arguments, so that the first one left is the program
  // to test.
  testing::InitGoogleTest(&count, arguments);
  if (count < 2) return std::cerr << "usage: test_databases TALMO\n", 2;
  program = std::filesystem::absolute(arguments[1]);
  // The servers live as long as main and are stopped by the destructor after the last test.
  SERVERS started;
  servers = &started;
  return RUN_ALL_TESTS();
}
