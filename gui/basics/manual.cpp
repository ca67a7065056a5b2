#include "gui/basics/manual.h"

#include <QDir>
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
  const QString list = "README.md " + QString::fromUtf8(first.readAll());
  auto place = [&](const QString& name) { return static_cast<size_t>(list.indexOf(name)); }; // none: last
  std::stable_sort(names.begin(), names.end(),
                   [&](const QString& a, const QString& b) { return place(a) < place(b); });
  return names;
}

bool isNumber(const QString& text) {
  return !text.isEmpty() && text[0].isDigit();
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
    qsizetype first = manual.size();
    for (const QString& line : QString::fromUtf8(file.readAll()).split('\n')) {
      if (line.startsWith("```")) code = !code;
      qsizetype level = line.indexOf(QRegularExpression("[^#]"));
      if (!code && level > 0 && line[level] == ' ')
        manual.append({name, readable(line.mid(level)), static_cast<int>(level), {}});
      else if (manual.size() > first)
        manual.last().text += line + '\n';
    }
  }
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
    return found == manual.end() ? -1 : static_cast<int>(found - manual.begin());
  };
  int whole = find(
      [&](const ManualSection& section) { return !section.heading.compare(wanted, Qt::CaseInsensitive); });
  if (whole >= 0) return whole;
  // Most functions, commands and options are rows of a table: "| `SET` | Changes an option |"
  QRegularExpression row("(^|\\n)\\|[^|\\n]*`" + QRegularExpression::escape(wanted) + "\\b");
  int table = find([&](const ManualSection& section) { return row.match(section.text).hasMatch(); });
  if (table >= 0) return table;
  // "73. A user interrupt occurred", "SET: changing options"
  QRegularExpression word("^" + QRegularExpression::escape(wanted) + "\\b",
                          QRegularExpression::CaseInsensitiveOption);
  return find([&](const ManualSection& section) { return word.match(section.heading).hasMatch(); });
}

QList<int> searchManual(const QList<ManualSection>& manual, const QString& words) {
  const QStringList wanted = words.split(' ', Qt::SkipEmptyParts);
  QList<int> found[4];
  for (int i = 0; i < manual.size(); i++) {
    const ManualSection& section = manual[i];
    auto named = [&](const QString& word) { return section.heading.contains(word, Qt::CaseInsensitive); };
    auto holds = [&](const QString& word) {
      return named(word) || section.text.contains(word, Qt::CaseInsensitive);
    };
    if (wanted.isEmpty() || !std::all_of(wanted.begin(), wanted.end(), holds)) continue;
    const bool inText = std::none_of(wanted.begin(), wanted.end(), named);
    const bool message = isNumber(section.heading) && !isNumber(wanted[0]);
    found[2 * message + inText] << i;
  }
  return found[0] + found[1] + found[2] + found[3];
}
