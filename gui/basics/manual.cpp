#include "gui/basics/manual.h"

#include <QDir>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <tuple>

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

// Of "How do I avoid subtours?" these: avoid, subtours.
QStringList withoutFillers(const QStringList& words) {
  static const QStringList fillers = QString("a am an and are be by can do does for from have how i in is it "
                                             "me mean my now of on or that the there "
                                             "this to want what when where which who why will with you your")
                                         .split(' ');
  QStringList left;
  for (const QString& word : words)
    if (!fillers.contains(word, Qt::CaseInsensitive)) left << word;
  return left.isEmpty() ? words : left;
}

// These words side by side, also with longer endings: "subtours" finds "subtour" and the other way round.
QRegularExpression phraseOf(const QStringList& words) {
  QStringList stems;
  for (const QString& word : words)
    stems << QRegularExpression::escape(word.size() > 3 && word.endsWith('s') ? word.chopped(1) : word);
  return QRegularExpression("(?<!\\w)" + stems.join("\\w*[\\s-]+"),
                            QRegularExpression::CaseInsensitiveOption);
}

bool holds(const ManualSection& section, const QRegularExpression& phrase) {
  return section.heading.contains(phrase) || section.text.contains(phrase);
}

// What each section has of the words. A word weighs more the fewer sections have it, and twice in a heading.
QList<double> weightsOf(const QList<ManualSection>& manual, const QStringList& words) {
  QList<double> weights(manual.size());
  for (const QString& word : words) {
    const QRegularExpression form = phraseOf({word});
    QList<int> times;
    for (const ManualSection& section : manual)
      times << (section.heading.contains(form) ? 2 : section.text.contains(form) ? 1 : 0);
    const double holders = static_cast<double>(manual.size() - times.count(0));
    for (int i = 0; i < manual.size(); i++)
      if (times[i] > 0) weights[i] += times[i] * std::log((manual.size() + 1) / holders);
  }
  return weights;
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

QList<int> searchManual(const QList<ManualSection>& manual, const QString& question) {
  static const QRegularExpression mark("(?<=\\w)[?!,.](?=\\s|$)");
  const QStringList words = QString(question).remove(mark).simplified().split(' ', Qt::SkipEmptyParts);
  if (words.isEmpty() || manual.isEmpty()) return {};
  const QStringList wanted = withoutFillers(words);
  const qsizetype first = words.indexOf(wanted.first()), last = words.lastIndexOf(wanted.last());

  const QList<double> weights = weightsOf(manual, wanted);
  const double least = *std::max_element(weights.begin(), weights.end()) * 2 / 3;

  // What has the words as they were typed comes first, in the order of the manual, and messages come last.
  QRegularExpression phrase = phraseOf(words); // "what if"
  const bool stands = std::any_of(manual.begin(), manual.end(),
                                  [&](const ManualSection& section) { return holds(section, phrase); });
  if (!stands) phrase = phraseOf(words.mid(first, last - first + 1));
  using Rank = std::tuple<bool, int, double, int>;
  QList<Rank> found;
  for (int i = 0; i < manual.size(); i++) {
    const ManualSection& section = manual[i];
    const bool message = isNumber(section.heading) && !isNumber(wanted[0]);
    if (section.heading.contains(phrase))
      found << Rank(message, 0, 0, i);
    else if (section.text.contains(phrase))
      found << Rank(message, 1, 0, i);
    else if (weights[i] > least)
      found << Rank(message, 2, -weights[i], i);
  }
  std::sort(found.begin(), found.end());
  QList<int> sections;
  for (const Rank& rank : found) sections << std::get<3>(rank);
  return sections;
}
