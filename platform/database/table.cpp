/*
 * Turns a table name into a TABLE: its quoted SQL name, its columns and the key that orders its
 * rows and finds them again. FINDTABLE first settles the name to one listed table, then describes
 * the columns of a query without rows, corrects them where a driver falls short, and leaves the
 * key to findKey. The order matters, because the key is made of columns that are already finished.
 * A name that fits no table or several ends in a thrown FAILURE.
 */
#include "platform/database/table.h"

#include <strings.h>

#include <algorithm>

namespace {

struct LISTED {
  std::string schema, name, type;
};

// Those of exactly this name, else those that differ in letter case.
template <class ENTRY>
std::vector<ENTRY> named(const std::vector<ENTRY>& entries, const std::string& name) {
  std::vector<ENTRY> found;
  auto keep = [&](auto same) {
    if (found.empty()) std::copy_if(entries.begin(), entries.end(), std::back_inserter(found), same);
  };
  // The looser test fills the list only if this one found nothing: with Orders and ORDERS listed,
  // Orders gives one entry and orders gives both.
  keep([&](const ENTRY& entry) { return entry.name == name; });
  keep([&](const ENTRY& entry) { return strcasecmp(entry.name.c_str(), name.c_str()) == 0; });
  return found;
}

std::string quoted(const CONNECTION& connection, const std::string& name) {
  const std::string& quote = connection.quote;
  std::string text = quote;
  // A quote character inside the name is doubled: with double quotes, a"b becomes "a""b".
  for (char c : name) text += c == quote[0] ? quote + c : std::string(1, c);
  return text + quote;
}

// A column that each table has without listing it.
COLUMN special(const char* name) {
  return {name, name, name};
}

LISTED findListed(const CONNECTION& connection, const std::string& name) {
  std::vector<LISTED> tables;
  STATEMENT list(connection);
  SQLCHAR* catalog = connection.countsChanges ? ODBCTEXT(connection.catalog) : nullptr; // lists all otherwise
  // All names are fetched and compared here, because SQLTables takes a name as a pattern, in which
  // the _ of a_b would match any character.
  list.check(SQLTables(list, catalog, SQL_NTS, nullptr, 0, nullptr, 0, nullptr, 0));
  while (list.next()) {
    std::string owner;
    LISTED table;
    list.read(0, owner);
    list.read(1, table.schema);
    list.read(2, table.name);
    list.read(3, table.type);
    if (owner.empty() || owner == connection.catalog) tables.push_back(table);
  }
  tables = named(tables, name);
  // Several schemas may hold the same name; the current schema decides between them.
  if (tables.size() > 1 && connection.system == "PostgreSQL") {
    STATEMENT schema(connection);
    schema.run("SELECT current_schema()");
    std::string current;
    if (schema.next()) schema.read(0, current);
    std::erase_if(tables, [&](const LISTED& table) { return table.schema != current; });
  }
  // Reading the schema lets a locked database report its own error before the table is called
  // missing.
  if (tables.empty() && connection.system == "SQLite") // it may be locked
    STATEMENT(connection).run("SELECT name FROM sqlite_master LIMIT 1");
  if (tables.size() != 1)
    throw FAILURE{(tables.empty() ? "There is no table " : "There are several tables ") + name};
  return tables[0];
}

// SQLite's driver shortens names with a dot, and calls columns without a type text: numbers would become
// texts there.
void amendColumns(const CONNECTION& connection, const std::string& name, std::vector<COLUMN>& columns) {
  std::string text = "'";
  for (char c : name) text += c == '\'' ? "''" : std::string(1, c);
  STATEMENT list(connection);
  // Hidden columns of virtual tables are left out, as SELECT * leaves them out, so that these rows
  // pair one by one with the described columns.
  list.run("SELECT name, type = '' FROM pragma_table_xinfo(" + text + "') WHERE hidden <> 1 ORDER BY cid");
  for (COLUMN& column : columns) {
    std::string typeless;
    if (!list.next()) return;
    list.read(0, column.name);
    list.read(1, typeless);
    if (typeless == "1") column.type = SQL_BIGINT; // takes any number as it is
  }
}

void findKey(const CONNECTION& connection, const LISTED& listed, TABLE& table) {
  if (listed.type.find("VIEW") != listed.type.npos) return;
  if (connection.system == "SQLite") try {
      STATEMENT(connection).run("SELECT _ROWID_ FROM " + table.sql + " WHERE 1 = 0");
      table.key = {special("_ROWID_")};
    } catch (const FAILURE&) { // a table without them
    }
  if (table.key.empty()) {
    STATEMENT keys(connection);
    keys.check(
        SQLPrimaryKeys(keys, nullptr, 0, ODBCTEXT(listed.schema), SQL_NTS, ODBCTEXT(listed.name), SQL_NTS));
    for (std::string column; keys.next();) {
      keys.read(3, column);
      table.key.push_back(table.find({column})[0]);
    }
  }
  // Set before the PostgreSQL fallback below: a ctid changes when its row is updated, so it can
  // order rows but not find them again. It is unique within one partition only, hence the tableoid
  // beside it.
  table.writable = !table.key.empty();
  // A short floating-point number is not found again by its digits, and nobody would notice.
  for (const COLUMN& column : table.key)
    if (column.type == SQL_REAL && connection.countsChanges) table.writable = false;
  if (table.key.empty() && connection.system == "PostgreSQL" && listed.type == "TABLE")
    table.key = {special("tableoid"), special("ctid")};
}

} // namespace

std::vector<COLUMN> TABLE::find(const std::vector<std::string>& names) const {
  std::vector<COLUMN> found;
  for (const std::string& column : names) {
    const std::vector<COLUMN> same = named(columns, column);
    if (same.size() != 1) throw FAILURE{"Table " + name + " has no column " + column};
    found.push_back(same[0]);
  }
  return found;
}

TABLE FINDTABLE(const CONNECTION& connection, const std::string& name) {
  const LISTED listed = findListed(connection, name);
  TABLE table;
  table.name = name;
  if (!listed.schema.empty()) table.sql = quoted(connection, listed.schema) + ".";
  table.sql += quoted(connection, listed.name);
  STATEMENT fields(connection);
  fields.run("SELECT * FROM " + table.sql + " WHERE 1 = 0");
  for (int i = 0, count = fields.columns(); i < count; ++i) table.columns.push_back(fields.describe(i));
  // Must come before the loop, which builds sql and value from the corrected names.
  if (connection.system == "SQLite") amendColumns(connection, listed.name, table.columns);
  for (COLUMN& column : table.columns) {
    const std::string name = column.sql = column.value = quoted(connection, column.name);
    // Seventeen digits bring back any double exactly; typeof is asked for each value, since a
    // SQLite column may mix types.
    if (connection.system == "SQLite") // its driver gives 15 digits
      column.value =
          "CASE typeof(" + name + ") WHEN 'real' THEN printf('%!.17g', " + name + ") ELSE " + name + " END";
    if (connection.countsChanges && column.type == SQL_BIT) column.value = name + " + 0"; // else a raw byte
  }
  findKey(connection, listed, table);
  return table;
}
