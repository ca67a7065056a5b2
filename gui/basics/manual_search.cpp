#include "gui/basics/manual_search.h"

#include <QSet>
#include <QStringList>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>
#include <vector>

namespace {

// "subtours" and "subtour" are one word, so are "logging" and "logs", "minimise" and "minimizing", "supplies"
// and "supply".
QString withoutEnding(QString word) {
  constexpr qsizetype LEAST = 3; // letters that stay
  word.replace(QLatin1String("is"), QLatin1String("iz"));
  if (word.endsWith(QLatin1String("ies")) && word.size() > LEAST + 1) word.replace(word.size() - 3, 3, 'y');
  for (const QLatin1String ending : {QLatin1String("es"), QLatin1String("ed"), QLatin1String("ing"),
                                     QLatin1String("s"), QLatin1String("e")})
    if (word.endsWith(ending) && word.size() >= LEAST + ending.size()) {
      word.chop(ending.size());
      break;
    }
  const bool isDoubled =
      word.size() > LEAST && word.back() == word[word.size() - 2] && word.back().isLetter();
  return isDoubled ? word.chopped(1) : word;
}

// The words without endings, and each two side by side as one more. C++ and C# are words, @SUM is SUM, and
// can't has no gap.
QStringList wordsOf(const QString& text) {
  QStringList words, pairs;
  QString word;
  for (const QChar sign : text.toLower() + ' ')
    if (sign.isLetterOrNumber() || (!word.isEmpty() && (sign == '+' || sign == '#'))) {
      word += sign;
    } else if (sign != '\'' && !word.isEmpty()) {
      const QString last = words.isEmpty() ? "" : words.last();
      words << withoutEnding(std::exchange(word, {}));
      if (!last.isEmpty()) pairs << last + ' ' + words.last();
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
  return word[0].isDigit() || fillers.contains(word);
}

} // namespace

ManualSearch::ManualSearch(const QList<ManualSection>& manual) {
  std::vector<double> lengths(manual.size()), most(manual.size(), 1.0); // what a share can be
  for (int i = 0; i < manual.size(); ++i) {
    auto add = [&](const QString& text, double times) {
      for (const QString& word : wordsOf(text)) {
        QList<Place>& places = words_[word].places;
        if (places.isEmpty() || places.last().section != i) places << Place{i};
        places.last().share += times;
        lengths[i] += times;
      }
    };
    constexpr double HEADING = 5, TYPED = 2; // what a word counts there, in place of 1
    add(manual[i].heading, HEADING);
    // "63. The model is ill defined" explains itself to those who have it, and is of little use to others.
    const QString number = manual[i].heading.section('.', 0, 0);
    bool isMessage = false;
    number.toInt(&isMessage);
    if (isMessage) {
      add("error code " + number, HEADING);
      most[i] = 0.7;
    }
    add(manual[i].questions, TYPED);
    add(manual[i].text, 1);
    for (const QString& line : manual[i].text.split('\n'))
      if (line.startsWith('|')) add(line.section('|', 1, 1), TYPED);
  }
  const double mean = std::accumulate(lengths.begin(), lengths.end(), 0.0) / double(lengths.size());
  constexpr double LITTLE = 0.3; // what fillers and pairs count
  for (auto [text, word] : words_.asKeyValueRange()) {
    word.weight = std::log(double(manual.size() + 1) / (double(word.places.size()) + 0.5));
    const QStringList parts = text.split(' ');
    if (parts.size() > 1) word.weight *= LITTLE;
    if (std::all_of(parts.begin(), parts.end(), isFiller)) word.weight *= LITTLE;
    // Each further time adds less, and in a long section a word says a little less.
    for (auto& [section, share] : word.places)
      share *= most[section] / (share + 1 + 0.25 * lengths[section] / mean);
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
  QHash<int, double> worth;
  for (const QString& typed : wordsOf(question)) {
    QHash<int, double> best;
    for (const QString& meant : meantBy(typed)) {
      const Word word = words_[meant];
      const double weight = meant == typed ? word.weight : word.weight / 2; // it may mean something else
      for (const auto& [section, share] : word.places)
        best[section] = std::max(best[section], weight * share);
    }
    for (auto [section, value] : best.asKeyValueRange()) worth[section] += value;
  }
  if (worth.isEmpty()) return {};

  const double enough = 0.4 * *std::max_element(worth.begin(), worth.end());
  QList<int> found;
  for (auto [section, value] : worth.asKeyValueRange())
    if (value > enough) found << section;
  std::sort(found.begin(), found.end(),
            [&](int a, int b) { return std::pair(worth[b], a) < std::pair(worth[a], b); });
  return found;
}
