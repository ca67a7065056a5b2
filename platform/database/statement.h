// A connection to a data source, and the SQL statements that run on it. Failures are thrown.
#pragma once

#include <sql.h>
#include <sqlext.h>

#include <cstdint>
#include <string>
#include <vector>

#include "platform/cell.h"

struct FAILURE {
  std::string text;
};

SQLCHAR* ODBCTEXT(const std::string& text); // null for an empty one

struct CONNECTION {
  std::string source, user, password;

  CONNECTION() = default;
  CONNECTION(const CONNECTION&) = delete;
  ~CONNECTION() { close(); }
  void open();
  void close();
  bool lost() const;
  void check(SQLRETURN result) const;
  void setCommits(bool each); // of every statement by itself
  std::string ask(SQLUSMALLINT what) const;

  SQLHENV environment = nullptr;
  SQLHDBC handle = nullptr;
  std::string system;         // such as SQLite
  std::string catalog;        // the database in use, where a server has several
  std::string quote;          // around names
  bool countsChanges = false; // not the rows that a statement finds
  bool takesRows = false;     // with SELECT ... FOR UPDATE, so that programs that write them take turns
};

bool ISWHOLE(double number); // or as good as: what a solver finds is seldom quite whole

struct COLUMN {
  std::string name;  // as the database lists it
  std::string sql;   // as statements take it
  std::string value; // what reads it with all digits
  SQLSMALLINT type = SQL_BIGINT;
  SQLULEN size = 0;
  SQLSMALLINT digits = 0;

  bool whole() const;
  bool numeric() const;
};

// What stands for a "?" while its statement runs.
struct PARAMETER {
  double number = 0;
  int64_t integer = 0;
  std::string text;
  SQLLEN length = 0;
};

// Its columns and places for values count from 0.
class STATEMENT {
public:
  explicit STATEMENT(const CONNECTION& connection);
  ~STATEMENT() { SQLFreeHandle(SQL_HANDLE_STMT, handle_); }
  STATEMENT(const STATEMENT&) = delete;

  operator SQLHSTMT() const { return handle_; }
  void check(SQLRETURN result) const;
  void prepare(const std::string& sql);
  void bind(int place, const COLUMN& column, const CELL& cell, PARAMETER& parameter);
  void run();
  void run(const std::string& sql);
  int64_t changed() const; // rows

  int columns() const;
  COLUMN describe(int column) const;
  bool next();                              // false: there are no more rows
  bool read(int column, std::string& text); // from left to right; false: the field is empty

private:
  struct FIELD {
    char text[64];
    SQLLEN length;
  };
  SQLHSTMT handle_ = nullptr;
  std::vector<FIELD> fields_; // those of the row, which come together; none: they are asked for one by one
};
