#include "gui/basics/manual.h"

#include <QDir>
#include <QRegularExpression>
#include <QSet>

#include <algorithm>
#include <cmath>
#include <tuple>
#include <vector>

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
  auto place = [&](const QString& name) { return size_t(list.indexOf(name)); }; // none: last
  std::stable_sort(names.begin(), names.end(),
                   [&](const QString& a, const QString& b) { return place(a) < place(b); });
  return names;
}

bool isNumber(const QString& text) {
  return !text.isEmpty() && text[0].isDigit();
}

// "subtours" and "subtour" are one word, so are "logging" and "logs", "minimise" and "minimizing".
QString withoutEnding(const QString& word) {
  static const QRegularExpression british("is(?=(e|ed|es|er|ers|ing|ation|ations)$)");
  constexpr qsizetype LEAST = 3; // letters that stay
  QString stem = word.toLower().replace(british, "iz");
  for (const QString ending : {"es", "ed", "ing", "s", "e"})
    if (stem.endsWith(ending) && stem.size() >= LEAST + ending.size()) {
      stem.chop(ending.size());
      break;
    }
  const bool isDoubled =
      stem.size() > LEAST && stem.back() == stem[stem.size() - 2] && stem.back().isLetter();
  return isDoubled ? stem.chopped(1) : stem;
}

// C++ and C# are words, @SUM is SUM, and can't has no gap.
QStringList wordsOf(const QString& text) {
  static const QRegularExpression word(R"([^\W_]+[+#]*)", QRegularExpression::UseUnicodePropertiesOption);
  const QString whole = QString(text).remove('\'');
  QStringList words;
  for (auto match = word.globalMatch(whole); match.hasNext();) words << match.next().captured();
  return words;
}

QStringList stemsOf(const QString& text) {
  QStringList stems;
  for (const QString& word : wordsOf(text)) stems << withoutEnding(word);
  return stems;
}

// Whether so few letters are wrong, missing, too many or have changed places with their neighbours.
bool isNearly(const QString& a, const QString& b, int mistakes) {
  if (std::abs(a.size() - b.size()) > mistakes) return false;
  // Row i has the mistakes between the first i letters of a and each beginning of b.
  std::vector<std::vector<int>> between(a.size() + 1, std::vector<int>(b.size() + 1));
  for (int i = 0; i <= a.size(); ++i)
    for (int j = 0; j <= b.size(); ++j) {
      int& least = between[i][j] = std::max(i, j);
      if (i == 0 || j == 0) continue;
      least = std::min(
          {between[i - 1][j] + 1, between[i][j - 1] + 1, between[i - 1][j - 1] + (a[i - 1] != b[j - 1])});
      if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1])
        least = std::min(least, between[i - 2][j - 2] + 1);
    }
  return between[a.size()][b.size()] <= mistakes;
}

using Words = QSet<QString>;

// The words of the manual that a typed one stands for.
Words meantBy(const QString& typed, const Words& all) {
  const QString stem = withoutEnding(typed);
  if (all.contains(stem)) return {stem};
  auto those = [&](auto isMeant) {
    Words found;
    for (const QString& word : all)
      if (isMeant(word)) found << word;
    return found;
  };
  constexpr int SHORT = 4, SAFE = 5, LONG = 7; // letters
  if (stem.size() < SHORT) return {};
  Words found = those([&](const QString& word) {
    return word.startsWith(stem) || (word.size() >= SAFE && stem.startsWith(word));
  });
  for (int mistakes = 1; found.isEmpty() && mistakes <= (stem.size() < LONG ? 1 : 2); ++mistakes)
    found = those([&](const QString& word) { return word[0] == stem[0] && isNearly(word, stem, mistakes); });
  return found;
}

// Whether these words stand side by side.
bool holds(const QStringList& text, const QList<Words>& phrase) {
  return std::search(text.begin(), text.end(), phrase.begin(), phrase.end(),
                     [](const QString& word, const Words& wanted) { return wanted.contains(word); }) !=
         text.end();
}

// Fillers say nothing about the matter: of "How do I avoid subtours?" avoid and subtours are left.
bool isFiller(const QString& word) {
  static const Words fillers = [] {
    const QStringList words =
        QString("a am an and any are be by can cant could do does dont for "
                "error from get have help how i in is it "
                "make many me mean much must my need now of on or please problem question should some "
                "that the there this to too use "
                "using want what when where which who why will with would you your")
            .split(' ');
    return Words(words.begin(), words.end());
  }();
  return fillers.contains(word.toLower());
}

// What each section has of the words. A word weighs more the fewer sections have it, and twice in a heading.
QList<double> weightsOf(const QList<ManualSection>& manual, const QList<Words>& words) {
  QList<double> weights(manual.size());
  for (const Words& word : words) {
    QList<int> times;
    for (const ManualSection& section : manual)
      times << (holds(section.headingWords, {word}) ? 2 : holds(section.words, {word}) ? 1 : 0);
    const double all = double(manual.size()), without = double(times.count(0));
    for (int i = 0; i < manual.size(); ++i)
      if (times[i] > 0) weights[i] += times[i] * std::log((all + 1) / (all - without));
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
        manual.append({name, readable(line.mid(level)), int(level), {}, {}, {}});
      else if (manual.size() > first)
        manual.last().text += line + '\n';
    }
  }
  for (ManualSection& section : manual) {
    section.headingWords = stemsOf(section.heading);
    section.words = stemsOf(section.text);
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
    return found == manual.end() ? -1 : int(found - manual.begin());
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
  Words all;
  for (const ManualSection& section : manual)
    for (const QStringList& words : {section.headingWords, section.words})
      for (const QString& word : words) all << word;

  const QStringList typed = wordsOf(question);
  QList<Words> whole, telling; // the telling words are those that are no fillers, if there are any
  qsizetype first = -1, last = -1;
  const bool onlyFillers = std::all_of(typed.begin(), typed.end(), isFiller);
  for (const QString& word : typed) {
    whole << meantBy(word, all);
    if (!onlyFillers && isFiller(word)) continue;
    last = whole.size() - 1;
    if (first < 0) first = last;
    if (!whole.last().isEmpty()) telling << whole.last();
  }
  if (telling.isEmpty()) return {};

  // What has the words as they were typed comes first, and messages come last, but for one whose number or
  // heading was typed: "error 63", "wrong number of values".
  auto stands = [&](const QList<Words>& phrase) {
    QList<int> places;
    for (const ManualSection& section : manual)
      places << (holds(section.headingWords, phrase) ? 2 : holds(section.words, phrase) ? 1 : 0);
    return places;
  };
  QList<Words> phrase = whole; // "what if"
  QList<int> places = stands(phrase);
  if (places.count(0) == places.size()) {
    phrase = whole.mid(first, last - first + 1);
    places = stands(phrase);
  }

  const QList<double> weights = weightsOf(manual, telling);
  using Rank = std::tuple<bool, int, double, int>;
  QList<Rank> ranks;
  double best[2] = {}; // of pages, of messages
  for (int i = 0; i < manual.size(); ++i) {
    const bool isWholeHeading = places[i] == 2 && manual[i].headingWords.size() == phrase.size() + 1;
    const bool message = isNumber(manual[i].heading) && !isNumber(typed[first]) && !isWholeHeading;
    best[message] = std::max(best[message], weights[i]);
    ranks << Rank(message, -places[i], -weights[i], i);
  }
  std::sort(ranks.begin(), ranks.end());
  QList<int> sections;
  for (const auto& [message, place, weight, section] : ranks)
    if (place < 0 || -weight > best[message] * 2 / 3) sections << section;
  return sections;
}
