/*
 * Reads and writes table columns over one ODBC connection. Public calls run their work inside
 * attempt, which turns a thrown FAILURE into false and a text, and repeats the work once if the
 * connection was lost. Reads and writes both go through scan, which compares the rows with the
 * count and mark that an earlier scan left in the TABLE. A write then updates rows by key inside a
 * TRANSACTION, which rolls back unless commit was reached. open has to come first, because it sets
 * the source.
 */
#include "platform/database/database.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>

#include "platform/database/table.h"

struct DATABASE::CONTENT {
  CONNECTION connection;
  std::map<std::string, TABLE> tables; // by the names that they were asked for

  TABLE& table(const std::string& name) {
    auto entry = tables.find(name);
    if (entry == tables.end()) entry = tables.emplace(name, FINDTABLE(connection, name)).first;
    return entry->second;
  }
};

namespace {

std::string listed(const std::vector<COLUMN>& columns, const char* between, const char* after = "",
                   std::string COLUMN::*part = &COLUMN::sql) {
  std::string text;
  for (const COLUMN& column : columns) text += (text.empty() ? "" : between) + column.*part + after;
  return text;
}

// Integers too long for a number keep their digits as a text.
CELL cellOf(const COLUMN& column, const std::string& text) {
  // A double holds every integer of 15 digits exactly, but not 9007199254740993, for instance,
  // which would end in 2 and so stays a text.
  if (column.numeric() && !(column.whole() && text.size() > 15)) {
    double number;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size()) return number;
  }
  return text;
}

// The fields of all rows, in the table's order; to write into these, as texts, which find a key again.
std::vector<CELL> scan(const CONNECTION& connection, TABLE& table, const std::vector<COLUMN>& columns,
                       bool towrite) {
  // The key comes first, so the first texts of a row are its key, asked for or not. With key id
  // and the columns name and id the fields are id, name and the places 1, 0.
  std::vector<COLUMN> fields = table.key.empty() ? table.columns : table.key;
  std::vector<size_t> places;
  for (const COLUMN& column : columns) {
    auto place = std::find_if(fields.begin(), fields.end(),
                              [&](const COLUMN& field) { return field.sql == column.sql; });
    // For a column not found this is the index that push_back is about to fill; it must be taken
    // before, as push_back may invalidate the iterator.
    places.push_back(place - fields.begin());
    if (place == fields.end()) fields.push_back(column);
  }
  STATEMENT rows(connection);
  rows.run("SELECT " + listed(fields, ", ", "", &COLUMN::value) + " FROM " + table.sql +
           (table.key.empty() ? "" : " ORDER BY " + listed(table.key, ", ")) +
           (towrite && connection.takesRows ? " FOR UPDATE" : ""));

  std::vector<CELL> cells;
  if (table.rows > 0) cells.reserve(table.rows * columns.size());
  std::vector<std::string> texts(fields.size());
  std::vector<bool> filled(fields.size());
  int64_t count = 0;
  size_t mark = 0, before = 0; // `before`: of as many rows as there were at first
  while (rows.next()) {
    for (size_t i = 0; i < fields.size(); ++i) filled[i] = rows.read(int(i), texts[i]);
    for (size_t place : places)
      cells.push_back(!filled[place] ? CELL()
                      : towrite      ? CELL(texts[place])
                                     : cellOf(fields[place], texts[place]));
    // Multiplying before adding makes the mark depend on the order of the keys, too.
    for (size_t i = 0; i < table.key.size(); ++i)
      mark = mark * 1'099'511'628'211 + std::hash<std::string>()(texts[i]);
    // Rows that sort behind the first ones don't touch this mark; one inserted among them does.
    // With fewer rows than before it stays 0.
    if (++count == table.rows) before = mark;
  }
  if (table.rows < 0) {
    table.rows = count;
    table.mark = mark;
  } else if (before != table.mark) {
    throw FAILURE{"The rows of table " + table.name + " have changed since they were read"};
  }
  return cells;
}

// Takes back what has not been committed.
struct TRANSACTION {
  CONNECTION& connection;
  explicit TRANSACTION(CONNECTION& connection) : connection(connection) { connection.setCommits(false); }
  ~TRANSACTION() {
    // The rollback has to come first: turning autocommit on would commit what is still pending.
    // After a commit there is nothing left to undo.
    SQLEndTran(SQL_HANDLE_DBC, connection.handle, SQL_ROLLBACK);
    try {
      connection.setCommits(true);
    } catch (const FAILURE&) { // it is lost, and will be opened anew
    }
  }
  void commit() { connection.check(SQLEndTran(SQL_HANDLE_DBC, connection.handle, SQL_COMMIT)); }
};

// Finds what some databases would change without a word.
void checkValues(const CONNECTION& connection, const TABLE& table, const std::vector<COLUMN>& columns,
                 const std::vector<CELL>& cells) {
  for (size_t i = 0; i < columns.size(); ++i) {
    const std::string name = "Column " + columns[i].name + " of table " + table.name;
    for (size_t k = 0; k < i; ++k)
      if (columns[k].sql == columns[i].sql) throw FAILURE{name + " would be written twice"};
    if (!columns[i].whole() || connection.system == "SQLite") continue; // it keeps fractions
    for (size_t at = i; at < cells.size(); at += columns.size())
      if (cells[at].kind == CELL::NUMBER && !ISWHOLE(cells[at].number))
        throw FAILURE{name + " takes whole numbers only"};
  }
}

// Sets the columns of so many rows; the values of each are followed by its key. A first row without values
// gives all their types. SQLite's driver translates an UPDATE whenever it runs, but keeps what begins with
// WITH.
std::string updateOf(const TABLE& table, const std::vector<COLUMN>& columns, size_t rows) {
  // Both forms take the values of a row and then its key, so update can bind them alike.
  if (rows == 1)
    return "UPDATE " + table.sql + " SET " + listed(columns, ", ", " = ?") + " WHERE " +
           listed(table.key, " AND ", " = ?");
  // For table t with column a, key id and two rows this becomes: WITH "new values" AS (VALUES
  // (types), (?, ?), (?, ?)) UPDATE t SET a = "new values".column1 FROM "new values" WHERE t.id =
  // "new values".column2. The numbers run on from the values into the key, because VALUES names
  // its columns so.
  const std::string fresh = "\"new values\"";
  std::string set, where, types, marks;
  int number = 0;
  for (const std::vector<COLUMN>* part : {&columns, &table.key})
    for (const COLUMN& column : *part) {
      const std::string value = column.sql + " = " + fresh + ".column" + std::to_string(++number);
      if (part == &columns)
        set += (set.empty() ? "" : ", ") + value;
      else
        where += (where.empty() ? "" : " AND ") + table.sql + "." + value;
      // A SELECT without rows yields a null of the column's own type. As null equals nothing, the
      // row of types matches no key and changes no row.
      types += (number > 1 ? ", " : "") + ("(SELECT " + column.sql) + " FROM " + table.sql + " WHERE 1 = 0)";
      marks += number > 1 ? ", ?" : "?";
    }
  std::string sql = "WITH " + fresh + " AS (VALUES (" + types + ")";
  for (size_t row = 0; row < rows; ++row) sql += ", (" + marks + ")";
  return sql + ") UPDATE " + table.sql + " SET " + set + " FROM " + fresh + " WHERE " + where;
}

// The rows that SQLite's last statement has changed; its driver doesn't tell when it has kept that.
int64_t changesOf(const CONNECTION& sqlite) {
  // Has to follow the UPDATE directly, before another statement changes rows on this connection.
  STATEMENT question(sqlite);
  question.run("SELECT changes()");
  std::string answer;
  question.next();
  question.read(0, answer);
  return std::stoll(answer);
}

void update(const CONNECTION& connection, const TABLE& table, const std::vector<COLUMN>& columns,
            const std::vector<CELL>& cells, const std::vector<CELL>& keys, int64_t rows) {
  const size_t width = columns.size(), keywidth = table.key.size();
  // The first cell of a row decides whether it is left alone. Rows past the end of the cells are
  // written, too: they are emptied.
  std::vector<int64_t> written;
  for (int64_t row = 0; row < rows; ++row)
    if (row * width >= cells.size() || cells[row * width].kind != CELL::UNTOUCHED) written.push_back(row);

  const bool sqlite = connection.system == "SQLite", many = sqlite || connection.system == "PostgreSQL";
  // A statement has at most 900 parameters unless a single row needs more: 3 columns and a key of
  // one make 225 rows. 500 rows then go as 225, 225 and 50, prepared twice.
  const size_t most = many ? std::max<size_t>(900 / (width + keywidth), 1) : 1;
  STATEMENT change(connection);
  // Never resized, as bind gives ODBC the addresses of these elements, which it reads when the
  // statement runs.
  std::vector<PARAMETER> parameters(most * (width + keywidth));
  const CELL nothing;
  size_t together = 0;
  for (size_t first = 0; first < written.size(); first += together) {
    const size_t count = std::min(most, written.size() - first);
    if (count != together) change.prepare(updateOf(table, columns, together = count));
    int place = 0;
    auto bind = [&](const COLUMN& column, const CELL& cell) {
      change.bind(place, column, cell, parameters[place]);
      ++place;
    };
    for (size_t k = first; k < first + count; ++k) {
      const int64_t row = written[k];
      for (size_t i = 0, at = row * width; i < width; ++i, ++at)
        bind(columns[i], at < cells.size() ? cells[at] : nothing);
      for (size_t i = 0; i < keywidth; ++i) bind(table.key[i], keys[row * keywidth + i]);
    }
    change.run();
    const int64_t changed = sqlite ? changesOf(connection) : change.changed();
    // Each key has to match exactly one row. Where only real changes are counted, a row that
    // already held these values would be missing, so the count is ignored.
    if (!connection.countsChanges && changed != int64_t(count))
      throw FAILURE{"A row of table " + table.name + " could not be written"};
  }
}

} // namespace

DATABASE::DATABASE() : content_(std::make_unique<CONTENT>()) {}
DATABASE::~DATABASE() = default;

// A connection that was lost, such as during a long solve, is opened once more. All that is done here can be
// done twice.
bool DATABASE::attempt(const std::function<void()>& work) {
  CONNECTION& connection = content_->connection;
  for (bool again : {true, false}) {
    const bool fresh = !connection.handle;
    try {
      if (fresh) connection.open();
      work();
      return true;
    } catch (const FAILURE& failure) {
      error_ = failure.text;
    }
    // There is a second pass only for a connection that was open before and has died since; other
    // failures are reported at once.
    if (fresh || !again || !connection.lost()) break;
    connection.close();
  }
  return false;
}

bool DATABASE::open(const std::string& source, const std::string& user, const std::string& password) {
  content_ = std::make_unique<CONTENT>();
  content_->connection.source = source;
  content_->connection.user = user;
  content_->connection.password = password;
  return attempt([] {});
}

bool DATABASE::read(const std::string& name, const std::vector<std::string>& columns,
                    std::vector<CELL>& cells) {
  return attempt([&] {
    TABLE& table = content_->table(name);
    cells = scan(content_->connection, table, table.find(columns), false);
  });
}

bool DATABASE::write(const std::string& name, const std::vector<std::string>& columns,
                     const std::vector<CELL>& cells, bool clear, int64_t& rows) {
  return attempt([&] {
    TABLE& table = content_->table(name);
    const std::vector<COLUMN> found = table.find(columns);
    if (!table.writable) throw FAILURE{"Table " + name + " has no primary key"};
    checkValues(content_->connection, table, found, cells);
    // Begun before the keys are read, so that locks on the rows last until the commit. Each way
    // out before it, by return or by exception, undoes everything.
    TRANSACTION transaction(content_->connection);
    // Otherwise programs that have both read the rows would wait for each other: they are taken first.
    if (content_->connection.system == "SQLite")
      STATEMENT(content_->connection)
          .run("UPDATE " + table.sql + " SET " + found[0].sql + " = " + found[0].sql + " WHERE 1 = 0");
    const size_t needed = cells.size() / columns.size();
    const std::vector<CELL> keys = scan(content_->connection, table, table.key, true);
    rows = keys.size() / table.key.size();
    // Still a success: the caller learns that nothing was written by comparing rows with what it
    // gave.
    if (rows < int64_t(needed)) return;
    update(content_->connection, table, found, cells, keys, clear ? rows : needed);
    transaction.commit();
    // New keys change the order and the mark, so the next scan has to count afresh. This waits for
    // the commit, as a failed write leaves the old keys.
    for (const COLUMN& column : found)
      for (const COLUMN& key : table.key)
        if (column.sql == key.sql) table.rows = -1;
  });
}
