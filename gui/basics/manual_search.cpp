#include "gui/basics/manual_search.h"

#include <QRegularExpression>
#include <QSet>
#include <QStringList>

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace {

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

// The words without endings, and each two side by side as one more. C++ and C# are words, @SUM is SUM, and
// can't has no gap.
QStringList wordsOf(const QString& text) {
  static const QRegularExpression word(R"([^\W_]+[+#]*)", QRegularExpression::UseUnicodePropertiesOption);
  const QString whole = QString(text).remove('\'');
  QStringList words, pairs;
  for (auto match = word.globalMatch(whole); match.hasNext();) {
    words << withoutEnding(match.next().captured());
    if (words.size() > 1) pairs << words[words.size() - 2] + ' ' + words.last();
  }
  return words + pairs;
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

// Fillers say little about the matter: of "How do I avoid subtours?" avoid and subtours are left.
bool isFiller(const QString& word) {
  static const QSet<QString> fillers = [] {
    const QStringList words =
        wordsOf("a am an any are be by can cant could do does dont for from get have help how i in "
                "is it make many me mean much must my need now of on or please problem question "
                "should some that the there this to too use want what when where which who why will "
                "with would you your");
    return QSet<QString>(words.begin(), words.end());
  }();
  return fillers.contains(word);
}

// What a reader may type to come to the section, and its text.
QList<QStringList> linesOf(const ManualSection& section) {
  QList<QStringList> lines = {wordsOf(section.heading), wordsOf(section.text)};
  for (const QString& question : section.questions) lines << wordsOf(question);
  for (const QString& line : section.text.split('\n'))
    if (line.startsWith('|')) lines << wordsOf(line.section('|', 1, 1));
  if (section.heading.contains(QRegularExpression("^\\d")))
    lines << wordsOf("error code " + section.heading.section('.', 0, 0));
  return lines;
}

} // namespace

ManualSearch::ManualSearch(const QList<ManualSection>& manual) : sections_(int(manual.size())) {
  for (int i = 0; i < sections_; ++i)
    for (const QStringList& line : linesOf(manual[i])) {
      for (const QString& word : line) {
        QList<int>& lines = words_[word].lines;
        if (lines.isEmpty() || lines.last() != lines_.size()) lines << int(lines_.size());
      }
      lines_ << Line{i};
    }
  constexpr double LITTLE = 0.3; // what fillers and pairs count
  for (auto [text, word] : words_.asKeyValueRange()) {
    int sections = 0, last = -1;
    for (int line : word.lines)
      if (std::exchange(last, lines_[line].section) != lines_[line].section) ++sections;
    word.weight = std::log((sections_ + 1) / (sections + 0.5));
    const QStringList parts = text.split(' ');
    if (parts.size() > 1) word.weight *= LITTLE;
    if (std::all_of(parts.begin(), parts.end(), isFiller)) word.weight *= LITTLE;
    for (int line : word.lines) lines_[line].weight += word.weight;
  }
}

QStringList ManualSearch::meantBy(const QString& typed) const {
  if (words_.contains(typed)) return {typed};
  // Those that begin with it, or else those that are spelled nearly alike.
  constexpr int SHORT = 4, SAFE = 5, LONG = 7; // letters
  if (typed.size() < SHORT || typed.contains(' ')) return {};
  auto those = [&](auto isMeant) {
    QStringList found;
    for (auto word = words_.keyBegin(); word != words_.keyEnd(); ++word)
      if (!word->contains(' ') && isMeant(*word)) found << *word;
    return found;
  };
  QStringList found = those([&](const QString& word) {
    return word.startsWith(typed) || (word.size() >= SAFE && typed.startsWith(word));
  });
  for (int mistakes = 1; found.isEmpty() && mistakes <= (typed.size() < LONG ? 1 : 2); ++mistakes)
    found =
        those([&](const QString& word) { return word[0] == typed[0] && isNearly(word, typed, mistakes); });
  return found;
}

QList<int> ManualSearch::find(const QString& question) const {
  double asked = 0;
  std::vector<double> common(lines_.size()), often(sections_), worth(sections_);
  for (const QString& typed : wordsOf(question)) {
    double weight = 0;
    QSet<int> lines;
    for (const QString& meant : meantBy(typed)) {
      const Word word = words_[meant];
      weight = std::max(weight, word.weight);
      lines += QSet<int>(word.lines.begin(), word.lines.end());
    }
    asked += weight;
    if (!words_.contains(typed)) weight /= 2; // it may mean something else
    QHash<int, int> times;
    for (int line : lines) {
      common[line] += weight;
      ++times[lines_[line].section];
    }
    // Two lines count as one word, and any number of them no more than twice that.
    for (auto [section, count] : times.asKeyValueRange()) often[section] += weight * 2 * count / (count + 2);
  }
  if (asked == 0) return {};

  for (int i = 0; i < lines_.size(); ++i) {
    double& best = worth[lines_[i].section];
    best = std::max(best, 2 * common[i] / (asked + lines_[i].weight));
  }
  for (int i = 0; i < sections_; ++i) worth[i] += often[i] / asked;

  const double enough = 0.6 * *std::max_element(worth.begin(), worth.end());
  QList<int> found;
  for (int i = 0; i < sections_; ++i)
    if (worth[i] > enough) found << i;
  std::stable_sort(found.begin(), found.end(), [&](int a, int b) { return worth[a] > worth[b]; });
  return found;
}
