/*
 * Reads the Markdown pages of a folder into one flat list of sections, and finds the section for a
 * topic. Each heading opens a section, which gathers the lines below it; once all pages are read,
 * the questions are joined to their sections by page and anchor. A search goes over the list up to
 * three times, from the strictest match to the loosest, and gives an index into it.
 */
#include "gui/basics/manual.h"

#include <QDir>
#include <QHash>
#include <QRegularExpression>

#include <algorithm>

namespace {

// Topics whose heading bears another name.
struct Topic {
  const char *topic, *heading;
};
constexpr Topic TOPICS[] = {
    {"TALMO Error Message", "Messages"},
    {"Talmo Solver Status", "Status window"},
    {"Number of Blocks", "Picture"},
};

// `@SUM`, *set* and [text](link) as they are read.
QString readable(QString heading) {
  static const QRegularExpression link(R"(\[([^\]]*)\]\([^)]*\))"), stressed(R"(\*(\S[^*]*)\*)");
  return heading.replace(link, "\\1").replace(stressed, "\\1").remove('`').trimmed();
}

// README.md, and the others as it names them.
QStringList inReadingOrder(const QDir& pages) {
  QStringList names = pages.entryList({"*.md"}, QDir::Files, QDir::Name);
  QFile first(pages.filePath("README.md"));
  if (!first.open(QFile::ReadOnly)) return names;
  // The name put in front is found at 0, so README.md sorts first whatever pages its own text
  // names.
  const QString list = "README.md " + QString::fromUtf8(first.readAll());
  auto place = [&](const QString& name) { return size_t(list.indexOf(name)); }; // none: last
  // Stable, so that pages without a mention stay in the order of their names.
  std::stable_sort(names.begin(), names.end(),
                   [&](const QString& a, const QString& b) { return place(a) < place(b); });
  return names;
}

// Each paragraph of questions.txt begins with the end of a link to its section.
void readQuestions(const QDir& pages, QList<ManualSection>& manual) {
  QFile file(pages.filePath("questions.txt"));
  if (!file.open(QFile::ReadOnly)) return;
  QHash<QString, QString> questions;
  for (const QString& paragraph : QString::fromUtf8(file.readAll()).split("\n\n"))
    questions[paragraph.section(": ", 0, 0)] = paragraph.section(": ", 1);
  // The key is page, '#' and anchor, as in "sets.md#what-is-a-set". Sections of a page with equal
  // headings get the same questions.
  for (ManualSection& section : manual)
    section.questions = questions.value(section.page + '#' + anchorOf(section.heading));
}

} // namespace

QList<ManualSection> readManual(const QString& folder) {
  const QDir pages(folder);
  const QStringList names = inReadingOrder(pages);
  QList<ManualSection> manual;
  for (const QString& name : names) {
    QFile file(pages.filePath(name));
    if (!file.open(QFile::ReadOnly)) continue;
    bool code = false;
    // Lines above the first heading of a page are dropped; without this mark they would be added
    // to the last section of the page before.
    qsizetype first = manual.size();
    for (const QString& line : QString::fromUtf8(file.readAll()).split('\n')) {
      if (line.startsWith("```")) code = !code;
      static const QRegularExpression other("[^#]");
      // The number of leading '#': 2 for "## Sets", 0 for plain text, -1 for an empty line.
      // "#include" gives 1, but has no blank behind it and stays text.
      qsizetype level = line.indexOf(other);
      if (!code && level > 0 && line[level] == ' ')
        manual.append({name, readable(line.mid(level)), int(level), {}, {}});
      else if (manual.size() > first)
        manual.last().text += line + '\n';
    }
  }
  readQuestions(pages, manual);
  return manual;
}

QString anchorOf(const QString& heading) {
  static const QRegularExpression dropped(R"([^\w\- ])", QRegularExpression::UseUnicodePropertiesOption);
  return heading.toLower().remove(dropped).replace(' ', '-');
}

int findTopic(const QList<ManualSection>& manual, const QString& topic) {
  if (topic.isEmpty()) return -1;
  QString wanted = topic;
  for (const Topic& row : TOPICS)
    if (topic == row.topic) wanted = row.heading;
  auto find = [&](auto matches) {
    auto found = std::find_if(manual.begin(), manual.end(), matches);
    return found == manual.end() ? -1 : int(found - manual.begin());
  };
  int whole = find(
      [&](const ManualSection& section) { return !section.heading.compare(wanted, Qt::CaseInsensitive); });
  if (whole >= 0) return whole;
  // Most functions, commands and options are rows of a table: "| `SET` | Changes an option |"
  QRegularExpression row("(^|\\n)\\|[^|\\n]*`" + QRegularExpression::escape(wanted) + "\\b");
  // The part before the backtick can't pass a bar, so only the first cell counts, and \b keeps SET
  // from finding SETS.
  int table = find([&](const ManualSection& section) { return row.match(section.text).hasMatch(); });
  if (table >= 0) return table;
  // "73. A user interrupt occurred", "SET: changing options"
  QRegularExpression word("^" + QRegularExpression::escape(wanted) + "\\b",
                          QRegularExpression::CaseInsensitiveOption);
  return find([&](const ManualSection& section) { return word.match(section.heading).hasMatch(); });
}
