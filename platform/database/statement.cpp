/*
 * Wraps the ODBC calls and turns their errors into thrown FAILUREs. CONNECTION::open connects,
 * asks the driver which system answers and sets flags and session options by that. A STATEMENT
 * then holds one handle of this connection: queries go through run(sql), next and read, writes
 * through prepare, bind for each place, run() and changed. It has to go before its connection is
 * closed, since disconnecting frees its handle, too.
 */
#include "platform/database/statement.h"

#include <odbcinst.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

std::string plainText(const SQLCHAR* text) {
  return reinterpret_cast<const char*>(text);
}

void checkResult(SQLRETURN result, SQLSMALLINT kind, SQLHANDLE handle) {
  // No data is a result, not a failure: next relies on it to end the rows.
  if (SQL_SUCCEEDED(result) || result == SQL_NO_DATA) return;
  SQLCHAR state[6] = "", text[1000] = "";
  SQLINTEGER code;
  SQLSMALLINT length;
  // ODBC keeps the message on the handle whose call failed, so kind and handle must be of that
  // one, and it must be fetched before the next call on it.
  SQLGetDiagRec(kind, handle, 1, state, &code, text, sizeof text, &length);
  FAILURE failure{plainText(text)};
  std::replace(failure.text.begin(), failure.text.end(), '\n', ' ');
  throw failure;
}

} // namespace

// The pointer leads into the text, so it holds only while that lives unchanged. ODBC declares its
// inputs without const.
SQLCHAR* ODBCTEXT(const std::string& text) {
  return text.empty() ? nullptr : reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.c_str()));
}

namespace {

// SQLite's driver waits 100 seconds for a lock and hears no interrupt meanwhile, unless the source says
// otherwise.
bool waitsShortly(const std::string& source) {
  auto entry = [&](const char* name) {
    char text[256] = "";
    SQLGetPrivateProfileString(source.c_str(), name, "", text, sizeof text, "odbc.ini");
    return std::string(text);
  };
  std::string driver = entry("Driver");
  std::transform(driver.begin(), driver.end(), driver.begin(),
                 [](unsigned char c) { return std::tolower(c); });
  // A name with one of these characters would break up the connection string, so it is left to
  // SQLConnect.
  return driver.find("sqlite") != driver.npos && entry("Timeout").empty() &&
         source.find_first_of(";{}=") == source.npos;
}

} // namespace

void CONNECTION::open() {
  close();
  SQLAllocHandle(SQL_HANDLE_ENV, nullptr, &environment);
  // The version has to be set before a connection handle can be allocated.
  SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
  checkResult(SQLAllocHandle(SQL_HANDLE_DBC, environment, &handle), SQL_HANDLE_ENV, environment);
  // By the name alone: a connection string could load any library and open any file.
  const std::string words = waitsShortly(source) ? "DSN=" + source + ";Timeout=3000" : "";
  const SQLRETURN result = words.empty() ? SQLConnect(handle, ODBCTEXT(source), SQL_NTS, ODBCTEXT(user),
                                                      SQL_NTS, ODBCTEXT(password), SQL_NTS)
                                         : SQLDriverConnect(handle, nullptr, ODBCTEXT(words), SQL_NTS,
                                                            nullptr, 0, nullptr, SQL_DRIVER_NOPROMPT);
  // Closing resets the handle, by which attempt tells whether it must open. The message has been
  // copied into the FAILURE by then.
  try {
    check(result);
  } catch (const FAILURE&) {
    close();
    throw;
  }
  system = ask(SQL_DBMS_NAME);
  catalog = ask(SQL_DATABASE_NAME);
  quote = ask(SQL_IDENTIFIER_QUOTE_CHAR);
  countsChanges = system == "MariaDB" || system == "MySQL";
  takesRows = countsChanges || system == "PostgreSQL";
  // Nobody may delete the rows that an output has found.
  if (countsChanges)
    check(SQLSetConnectAttr(handle, SQL_ATTR_TXN_ISOLATION,
                            reinterpret_cast<SQLPOINTER>(SQL_TXN_SERIALIZABLE), 0));
  if (system == "MariaDB") {
    // Otherwise who has waited for the rows of another is refused them, because they have changed meanwhile.
    try {
      STATEMENT(*this).run("SET SESSION innodb_snapshot_isolation = OFF");
    } catch (const FAILURE&) { // older servers neither do so nor know it
    }
  }
  if (system == "PostgreSQL") {
    // Otherwise the rows of a view come in any order.
    STATEMENT(*this).run("SET synchronize_seqscans TO off; SET max_parallel_workers_per_gather TO 0");
    // Otherwise it waits for ever while somebody else writes the same rows.
    STATEMENT(*this).run(
        "SELECT set_config('lock_timeout', '50s', false) WHERE current_setting('lock_timeout') = '0'");
  }
}

void CONNECTION::close() {
  // Connection before environment, as ODBC refuses to free an environment in use. With the handles
  // null a second call does nothing.
  if (handle) {
    SQLDisconnect(handle);
    SQLFreeHandle(SQL_HANDLE_DBC, handle);
  }
  if (environment) SQLFreeHandle(SQL_HANDLE_ENV, environment);
  handle = environment = nullptr;
}

bool CONNECTION::lost() const {
  SQLUINTEGER dead = SQL_CD_FALSE;
  // A connection that can't even be asked counts as lost.
  return !handle || !SQL_SUCCEEDED(SQLGetConnectAttr(handle, SQL_ATTR_CONNECTION_DEAD, &dead, 0, nullptr)) ||
         dead == SQL_CD_TRUE;
}

void CONNECTION::check(SQLRETURN result) const {
  checkResult(result, SQL_HANDLE_DBC, handle);
}

void CONNECTION::setCommits(bool each) {
  const SQLULEN mode = each ? SQL_AUTOCOMMIT_ON : SQL_AUTOCOMMIT_OFF;
  check(SQLSetConnectAttr(handle, SQL_ATTR_AUTOCOMMIT, reinterpret_cast<SQLPOINTER>(mode), 0));
}

std::string CONNECTION::ask(SQLUSMALLINT what) const {
  SQLCHAR text[1000] = "";
  SQLSMALLINT length;
  check(SQLGetInfo(handle, what, text, sizeof text, &length));
  return plainText(text);
}

bool ISWHOLE(double number) {
  // Below 1e18 the rounded number fits into 64 bits. 2.9999995 is whole and is written as 3; 2.999
  // is not.
  return std::abs(number) < 1e18 && std::abs(number - std::round(number)) <= 1e-6;
}

bool COLUMN::whole() const {
  return type == SQL_INTEGER || type == SQL_SMALLINT || type == SQL_TINYINT || type == SQL_BIGINT;
}

bool COLUMN::numeric() const {
  return whole() || type == SQL_DOUBLE || type == SQL_FLOAT || type == SQL_REAL || type == SQL_DECIMAL ||
         type == SQL_NUMERIC || type == SQL_BIT;
}

STATEMENT::STATEMENT(const CONNECTION& connection) {
  connection.check(SQLAllocHandle(SQL_HANDLE_STMT, connection.handle, &handle_));
}

void STATEMENT::check(SQLRETURN result) const {
  checkResult(result, SQL_HANDLE_STMT, handle_);
}

void STATEMENT::prepare(const std::string& sql) {
  check(SQLPrepare(handle_, ODBCTEXT(sql), SQL_NTS));
}

// Gives ODBC addresses inside parameter, not the values: it must stay in place, unchanged, until
// run has been called.
void STATEMENT::bind(int place, const COLUMN& column, const CELL& cell, PARAMETER& parameter) {
  SQLSMALLINT kind = SQL_C_CHAR, type = column.type;
  SQLPOINTER value = nullptr;
  parameter.length = 0;
  if (cell.kind == CELL::EMPTY) {
    parameter.length = SQL_NULL_DATA;
  } else if (cell.kind == CELL::NUMBER && column.numeric()) {
    parameter.number = cell.number;
    parameter.integer = std::llround(cell.number);
    // Only a whole number for an integer column goes as an integer; others, such as 2.5 or a value
    // for a DECIMAL column, go as doubles.
    const bool whole = column.whole() && ISWHOLE(cell.number);
    kind = whole ? SQL_C_SBIGINT : SQL_C_DOUBLE;
    type = whole ? SQL_BIGINT : SQL_DOUBLE;
    value = whole ? static_cast<void*>(&parameter.integer) : &parameter.number;
  } else {
    parameter.text = cell.text;
    // A number for a text column: to_chars writes the shortest digits that read back as the same
    // number, and these fit into 32 characters.
    if (cell.kind == CELL::NUMBER) {
      char text[32];
      parameter.text.assign(text, std::to_chars(text, text + sizeof text, cell.number).ptr);
    }
    parameter.length = static_cast<SQLLEN>(parameter.text.size());
    value = parameter.text.data();
  }
  // ODBC counts places from 1. A null's length is negative, so the buffer length is held at 0
  // while the indicator keeps it.
  check(SQLBindParameter(handle_, place + 1, SQL_PARAM_INPUT, kind, type, std::max<SQLULEN>(column.size, 1),
                         column.digits, value, std::max<SQLLEN>(parameter.length, 0), &parameter.length));
}

void STATEMENT::run() {
  check(SQLExecute(handle_));
}

void STATEMENT::run(const std::string& sql) {
  check(SQLExecDirect(handle_, ODBCTEXT(sql), SQL_NTS));
  // Sized before binding, because each fetch writes to these addresses. A statement without a
  // result has no columns and binds nothing.
  fields_.resize(columns());
  for (size_t i = 0; i < fields_.size(); ++i)
    check(SQLBindCol(handle_, i + 1, SQL_C_CHAR, fields_[i].text, sizeof(FIELD::text), &fields_[i].length));
}

int64_t STATEMENT::changed() const {
  SQLLEN rows = 0;
  check(SQLRowCount(handle_, &rows));
  return rows;
}

int STATEMENT::columns() const {
  SQLSMALLINT count = 0;
  check(SQLNumResultCols(handle_, &count));
  return count;
}

COLUMN STATEMENT::describe(int column) const {
  SQLCHAR name[256] = "";
  SQLSMALLINT length, nullable;
  COLUMN found;
  check(SQLDescribeCol(handle_, column + 1, name, sizeof name, &length, &found.type, &found.size,
                       &found.digits, &nullable));
  found.name = plainText(name);
  return found;
}

bool STATEMENT::next() {
  const SQLRETURN result = SQLFetch(handle_);
  check(result);
  return result != SQL_NO_DATA;
}

bool STATEMENT::read(int column, std::string& text) {
  text.clear();
  if (!fields_.empty()) {
    const FIELD& field = fields_[column];
    if (field.length == SQL_NULL_DATA) return false;
    // 63 characters and the closing null fit. A longer text, or a negative length for an unknown
    // one, falls through to be fetched in parts.
    if (field.length >= 0 && field.length < SQLLEN{sizeof field.text})
      return text.assign(field.text, field.length), true;
    // From here on the fields of this and later rows are asked for singly, until the next run(sql)
    // binds again.
    SQLFreeStmt(handle_, SQL_UNBIND); // a long text comes in parts
    fields_.clear();
  }
  for (;;) {
    char part[256];
    SQLLEN length;
    const SQLRETURN result = SQLGetData(handle_, column + 1, SQL_C_CHAR, part, sizeof part, &length);
    check(result);
    if (result == SQL_NO_DATA) return true;
    if (length == SQL_NULL_DATA) return false;
    if (length >= 0 && length < SQLLEN{sizeof part}) return text.append(part, length), true;
    // The length is what was left before this call, and a full part gives its last place to the
    // closing null. 600 characters come as 255, 255 and 90, with lengths 600, 345 and 90.
    text.append(part, sizeof part - 1);
  }
}
