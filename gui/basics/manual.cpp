#include "gui/basics/manual.h"

#include <QDir>
#include <QRegularExpression>

#include <algorithm>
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

// Of "How do I avoid subtours?" these: avoid, subtour.
QStringList searchedWords(const QString& question) {
  static const QRegularExpression asking(
      R"(^((how|why|where|when|which|what(?! if)|do|does|is|are|can|i|to|a|an|the|my)\s+)+)",
      QRegularExpression::CaseInsensitiveOption);
  QStringList words = question.simplified().remove('?').remove(asking).split(' ', Qt::SkipEmptyParts);
  for (QString& word : words)
    if (word.size() > 3 && word.endsWith('s')) word.chop(1);
  return words;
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
  const QStringList wanted = searchedWords(words);
  if (wanted.isEmpty()) return {};
  QStringList escaped;
  for (const QString& word : wanted) escaped << QRegularExpression::escape(word);
  const QRegularExpression phrase("(?<!\\w)" + escaped.join("\\w*\\s+"),
                                  QRegularExpression::CaseInsensitiveOption);

  // The words as they were typed come first, then all of them anywhere, headings before texts, messages last.
  enum Place { PHRASE_NAMED, PHRASE, ALL_NAMED, ALL, SOME };
  struct Hit {
    int section;
    bool message;
    Place place;
    QList<int> held;
    double weight = 0;
  };
  QList<Hit> hits;
  QList<int> holders(wanted.size());
  for (int i = 0; i < manual.size(); i++) {
    const ManualSection& section = manual[i];
    Hit hit{i, isNumber(section.heading) && !isNumber(wanted[0]), SOME, {}};
    bool named = false;
    for (int word = 0; word < wanted.size(); word++) {
      const bool inHeading = section.heading.contains(wanted[word], Qt::CaseInsensitive);
      named = named || inHeading;
      if (!inHeading && !section.text.contains(wanted[word], Qt::CaseInsensitive)) continue;
      hit.held << word;
      holders[word]++;
    }
    if (hit.held.isEmpty()) continue;
    if (hit.held.size() == wanted.size()) hit.place = named ? ALL_NAMED : ALL;
    if (section.text.contains(phrase)) hit.place = PHRASE;
    if (section.heading.contains(phrase)) hit.place = PHRASE_NAMED;
    hits << hit;
  }

  // Where no section has all words, those with the rarest of them are nearest.
  const bool whole = std::any_of(hits.begin(), hits.end(), [](const Hit& hit) { return hit.place != SOME; });
  if (whole)
    hits.removeIf([](const Hit& hit) { return hit.place == SOME; });
  else
    for (Hit& hit : hits)
      for (int word : hit.held) hit.weight += 1.0 / holders[word];
  std::stable_sort(hits.begin(), hits.end(), [](const Hit& a, const Hit& b) {
    return std::tuple(a.message, a.place, -a.weight) < std::tuple(b.message, b.place, -b.weight);
  });
  QList<int> found;
  for (const Hit& hit : hits) found << hit.section;
  return found;
}
