/*
 * Turns a chart request and the solution held by the engine into chart data. seriesOf puts the
 * names in order and splits them into series of words. For each solution, collect has gather run
 * the engine's report word by word while a recorder picks up the values. missingIn then words what
 * is lacking, and addLabels and addLegends fill in the texts. The link between these steps is the
 * word number, counted from 1 across the series, which ties an entry to its word and the words to
 * their series.
 */
#include "gui/charts/solution_chart.h"

#include <QFileInfo>
#include <QStringList>
#include <cmath>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/executors/model_queries.h"
#include "engine/messages/display_names.h"
#include "engine/reports/solution_report.h"
#include "engine/reports/solution_table.h"
#include "engine/session/title.h"
#include "engine/solver/multiple_solutions.h"
#include "gui/basics/entries.h"
#include "gui/session/output.h"
#include "gui/session/recorded_values.h"
#include "gui/session/session.h"

// Spaces inside parentheses go, as does a space before an opening one, so that the remaining
// spaces separate words. "x (a, b) y : z" becomes "X(A,B) Y : Z", which gives the series {X(A,B),
// Y} and {Z} and writes "X(A,B) Y:Z" back to names. Blank names stand for "*"; parts between
// colons that hold no word are dropped.
std::vector<QStringList> seriesOf(QString& names) {
  QString folded;
  int depth = 0;
  for (QChar c : names.simplified().toUpper()) {
    if (c == '(') ++depth;
    // A stray closing parenthesis must not take the depth below zero, or the next opening one
    // would not count.
    if (c == ')') depth = std::max(depth - 1, 0);
    if (c != ' ' || depth == 0) folded += c;
  }
  if (folded.isEmpty()) folded = "*";
  folded.replace(" (", "(");
  std::vector<QStringList> series;
  QStringList texts;
  for (const QString& part : folded.split(':', Qt::SkipEmptyParts)) {
    const QStringList words = part.split(' ', Qt::SkipEmptyParts);
    if (words.isEmpty()) continue;
    series.push_back(words);
    texts << words.join(' ');
  }
  names = texts.join(':');
  return series;
}

namespace {

// Empty texts keep their place, so "A::C" gives "A", "" and "C", and the third text still belongs
// to the third value. What goes beyond `most` is dropped.
std::vector<std::string> ownTexts(const QString& names, std::size_t most) {
  std::vector<std::string> texts;
  for (const QString& text : names.split(':'))
    if (texts.size() < most) texts.push_back(text.trimmed().toStdString());
  return texts;
}

// The name is looked up in capitals. A name that is not a set gives an empty list, not an error.
std::vector<std::string> membersOf(const ENGINESTATE& state, const QString& name) {
  int set;
  const std::string upper = name.trimmed().toUpper().toStdString();
  if (FINDNAMEINDEX(state, upper, set) != NAME_SET) return {};
  std::vector<std::string> members = MEMBERNAMES(state, set);
  for (std::string& member : members) std::erase(member, ' ');
  return members;
}

// 0 means that the word names no attribute.
int attributeOf(const ENGINESTATE& state, const QString& word) {
  int attribute;
  return FINDNAMEINDEX(state, word.toUpper().toStdString(), attribute) == NAME_ATTR ? attribute : 0;
}

struct Gathered {
  std::vector<RecordedValue> entries;
  std::vector<int> word; // of each entry, from 1
  QStringList words;
};

Gathered gather(ENGINESTATE& state, const SolutionRequest& request, const std::vector<QStringList>& series) {
  Gathered found;
  for (const QStringList& words : series) found.words << words;
  bool isNone = false, isBad = true; // variables may be called INF and NAN
  // Only a request of a single word can be a plain number. With more words isBad keeps its initial
  // true, and the report is used.
  const double number = found.words.size() == 1 ? ParseDoubleOrNone(found.words[0], isNone, isBad) : 0;
  if (!isNone && !isBad) {
    // A number is charted as one nameless value with dual 0, without asking the engine for a
    // report.
    found.entries = {{"", number, 0}};
    found.word = {1};
    return found;
  }
  // A lone "*" brings the zeros too, even when only nonzero values were asked for.
  const bool all = !request.nonzeroOnly || (found.words.size() == 1 && found.words[0] == "*");
  ValueRecorder recorder;
  session().output().beginCapture(); // the report itself is not wanted
  for (int i = 0; i < found.words.size(); ++i) {
    OUTSOL(state, all, "", found.words[i].toStdString(), QUIET);
    // resize gives the number i + 1 just to the entries that this word has added. If the first
    // word records three values and the second two, word becomes 1, 1, 1, 2, 2. A word without
    // values adds nothing, which is how missingIn notices it.
    found.word.resize(recorder.values.size(), i + 1);
  }
  session().output().endCapture();
  found.entries = std::move(recorder.values);
  return found;
}

// Why a chart would show less than it was asked for.
std::string missingIn(const ENGINESTATE& state, const SolutionRequest& request, const Gathered& found) {
  // Entries are tested first because a plain number can be charted without a valid solution.
  if (found.entries.empty() && !state.solution.SOLVALID) return "A solution is not available for this model.";
  if (request.values == SolutionRequest::DUAL && !SHOWSDUALS(state))
    return "A dual solution does not exist for this model.";
  // A word counts as known once one of its entries has a value that is not NaN.
  QStringList unknown;
  for (int i = 0; i < found.words.size(); ++i) {
    bool known = false;
    for (std::size_t k = 0; k < found.entries.size(); ++k)
      known = known || (found.word[k] == i + 1 && !std::isnan(found.entries[k].value));
    if (!known) unknown << found.words[i];
  }
  return unknown.empty() ? "" : "The solution has no values of " + unknown.join(", ").toStdString() + '.';
}

void addLabels(ENGINESTATE& state, const SolutionRequest& request, const Gathered& found, ChartData& data) {
  std::vector<std::string> labels;
  switch (request.axisMode) {
  case SolutionRequest::NONE: return;
  case SolutionRequest::USERSPECIFIED:
    // There are never more labels than entries, however many texts the user has written.
    return setlabels(data, ownTexts(request.axisNames, found.entries.size()), false);
  case SolutionRequest::SET:
    // Several sets may be named, separated by spaces; their members follow each other in the order
    // of the names.
    for (const QString& name : request.axisNames.split(' ', Qt::SkipEmptyParts))
      for (std::string& member : membersOf(state, name)) labels.push_back(std::move(member));
    return setlabels(data, std::move(labels), false);
  default: break;
  }
  if (data.type == HISTO) return;
  const qsizetype count = found.words.size();
  switch (data.coordinates()) {
  case 1:
    for (const RecordedValue& entry : found.entries) labels.push_back(entry.name);
    return setlabels(data, std::move(labels), true);
  case 4:
    // Words are taken in fours, and the first of each four is the attribute whose set supplies the
    // nodes. Words left over are ignored: of six, only the first four count. If one of these first
    // words is no attribute, the chart gets no labels at all.
    for (qsizetype i = 0; i + 3 < count; i += 4) {
      const int attribute = attributeOf(state, found.words[i]);
      if (attribute == 0) return;
      const int set = ints(state, state.sets.ATTRSET)[attribute];
      const std::vector<std::string> nodes =
          data.type == NETNODE ? MEMBERNAMES(state, set) : GETNODELABELS(state, set);
      labels.insert(labels.end(), nodes.begin(), nodes.end());
    }
    return setlabels(data, std::move(labels), true);
  default: // titles of the axes
    // One attribute holds whole points when its second index counts the coordinates.
    if (const std::size_t axes = data.coordinates(); count == 1) {
      labels = GETINDEXSET(state, attributeOf(state, found.words[0]));
      // For two axes, the attribute's second index must run over exactly two members, which then
      // become the titles.
      if (labels.size() != axes) return;
    } else if (data.seriesCount() == 1 && (count == 2 || count == 3)) {
      for (const QString& word : found.words) labels.push_back(word.toStdString());
    }
    setlabels(data, std::move(labels), false);
  }
}

void addLegends(ENGINESTATE& state, const SolutionRequest& request, const Gathered& found,
                const std::vector<QStringList>& series, ChartData& data) {
  switch (request.legendMode) {
  case SolutionRequest::NONE: return;
  case SolutionRequest::SET: data.legends = membersOf(state, request.legendNames); return;
  case SolutionRequest::USERSPECIFIED:
    data.legends = ownTexts(request.legendNames, found.entries.size());
    return;
  default: break;
  }
  for (const QStringList& words : series) {
    // A series with one word for each of two or three coordinates is written as a point: X and Y
    // give "(X,Y)". Otherwise its words are joined by spaces.
    const bool point = words.size() > 1 && words.size() == data.coordinates() && data.coordinates() < 4;
    data.legends.push_back((point ? '(' + words.join(',') + ')' : words.join(' ')).toStdString());
  }
  if (data.type == HISTO && !data.legends.empty()) data.legends[0] = "Histogram of " + data.legends[0];
  // Reached only with default legends, since the other modes have returned before.
  data.countvalues = data.type == HISTO;
}

} // namespace

std::vector<ChartData> collect(ENGINESTATE& state, SolutionRequest& request,
                               const std::vector<int>& solutions, const QString& file) {
  const std::vector<QStringList> series = seriesOf(request.names);
  std::vector<ChartData> charts;
  // An empty list still gives one round, for the solution that the engine holds. solutions[i] may
  // therefore be read only after testing that the list is not empty.
  for (std::size_t i = 0; i < std::max<std::size_t>(solutions.size(), 1); ++i) {
    // The list counts from 0, the engine from 1. A solution that can't be restored is left out, so
    // there may be fewer charts than solutions.
    if (!solutions.empty() && RESTOREMULTISOL(state, solutions[i] + 1) != 0) continue;
    const Gathered found = gather(state, request, series);

    ChartData data;
    data.missing = missingIn(state, request, found);
    data.fromBuilder = true;
    data.type = static_cast<ChartType>(request.chart);
    data.digits = state.options.PRECIS;
    data.low = request.lower;
    data.high = request.upper;
    data.shaded = request.threeD;
    data.bins = request.bins;
    data.binlabels = request.axisMode == SolutionRequest::DEFAULT;
    std::vector<double> values;
    const bool duals = request.values == SolutionRequest::DUAL;
    // Each entry gives one value, NaN where duals don't exist, so that the values stay in step
    // with found.word.
    for (const RecordedValue& entry : found.entries)
      values.push_back(!duals ? entry.value : SHOWSDUALS(state) ? entry.dual : NAN);
    loadValues(data, std::move(values));
    (void)setObjects(data, found.word); // what is wrong here is told when the chart is prepared
    // Running totals of the words: series of two words and one word give 0, 2, 3. The first series
    // then holds words 1 and 2, the second word 3.
    std::vector<int> boundaries = {0};
    for (const QStringList& words : series) boundaries.push_back(boundaries.back() + int(words.size()));
    (void)setSeries(data, boundaries);
    // Labels and legends depend on the type, the coordinates and the series of data, so they come
    // after these are set.
    addLabels(state, request, found, data);
    addLegends(state, request, found, series, data);

    data.source = QFileInfo(file).completeBaseName().toStdString();
    const std::string title = GETTITLE(state);
    // The user's header comes first, then the model's title, then the file's name without its
    // extension. Only a title that is not the user's own gets the solution's number.
    data.title = !request.header.isEmpty() ? request.header.toStdString()
                 : !title.empty()          ? title
                                           : data.source;
    if (!solutions.empty() && request.header.isEmpty())
      data.title += " - Solution " + std::to_string(solutions[i] + 1);
    charts.push_back(std::move(data));
  }
  return charts;
}
