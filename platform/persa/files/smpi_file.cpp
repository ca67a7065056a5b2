// Stochastic models as the library keeps them, in three files: the core like any other model, its stages, and
// what is random. The last two have lines of a key and its numbers; reading one is making the call that it
// stands for.
#include "platform/numerics/distributions.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using namespace persa;

namespace {

// Saves a stochastic model as keyed lines of numbers and rebuilds it by running those lines
// through the library's own calls. The writer makes one text of the stages and one of the random
// data, both opening with this version line, and hands them on with the core. The reader loads the
// core first, because the stage lines are checked against its columns and rows, then goes through
// the time file and the stochastic file with the same class. A line that can't be read or whose
// call fails ends the reading.
constexpr std::string_view VERSION = "PERSA-SMPI 1";

// The scenarios depend on these parameters too.
constexpr int SAMPLING[] = {PAR_SAMPLESIZE, PAR_SAMPLESEED, PAR_SAMPLECONTINUOUS, PAR_MAXSCENARIOS};

class SMPITEXT {
public:
  // The items follow the key on one line, and vectors are written out without their length. A
  // reader must get the length from a count in the line, from the line's end or from a closing -1.
  template <class... ITEMS>
  void line(const char* key, const ITEMS&... items) {
    text += key;
    (append(items), ...);
    text += '\n';
  }
  std::string text = std::string(VERSION) + '\n';

private:
  void append(double value) {
    text += ' ';
    appendNumber(text, value);
  }
  template <class VALUE>
  void append(const std::vector<VALUE>& values) {
    for (const VALUE& value : values) append(double(value));
  }
};

std::string stageText(const STOCHASTIC& data) {
  SMPITEXT file;
  file.line("STAGES", data.stages);
  file.line("COLUMNSTAGES", data.columnStage);
  file.line("ROWSTAGES", data.rowStage);
  file.line("END");
  return file.text;
}

std::string randomText(const MODEL& model) {
  const STOCHASTIC& data = model.stochastic;
  SMPITEXT file;
  file.line("PARAMETERSTAGES", data.parameterStage, -1);
  // Stage, number of outcomes and number of parameters lead, so that addTable can find where the
  // parameters, the probabilities and the values begin.
  for (const OUTCOMETABLE& table : data.tables)
    file.line("TABLE", table.stage, table.outcomes(), int(table.parameter.size()), table.parameter,
              table.probability, table.value);
  // Just the arguments that the distribution has are written, as the reader takes all that follows
  // the first two numbers for arguments.
  for (const DISTRIBUTED& one : data.distributed)
    file.line("DISTRIBUTION", one.parameter, one.distribution,
              std::vector<double>(one.argument, one.argument + DISTPARAMCOUNT(one.distribution)));
  std::vector<double> correlations;
  for (const CORRELATION& one : data.correlations)
    correlations.insert(correlations.end(), {double(one.first), double(one.second), one.value});
  if (!correlations.empty()) file.line("CORRELATIONS", data.correlationKind, correlations);
  for (const CHANCESET& set : data.chanceSets)
    file.line("CHANCESET", int(set.sense), set.probability, set.weight, set.row);
  for (int id : SAMPLING) file.line("SAMPLING", id, model.parameters[id]);
  file.line("SAMPLESIZES", data.sampleSize, -1);
  file.line("END");
  return file.text;
}

// Goes through the lines of a file and makes the call of each.
class SMPIREADER {
public:
  SMPIREADER(MODEL& model, std::string_view text) : model(model), handle(model.handle), lines(text) {}

  // Blank lines are skipped and nothing after END is looked at. A file that stops before END
  // fails, so a truncated one isn't taken for complete.
  void read() {
    need(lines.next() && lines.line == VERSION);
    while (true) {
      need(lines.next());
      splitWords(lines.line, words);
      if (words.empty()) continue;
      if (words[0] == "END") break;
      number.clear();
      for (size_t k = 1; k < words.size(); ++k) {
        const std::optional<double> value = readNumber(words[k]);
        need(value.has_value());
        number.push_back(*value);
      }
      need(makeCall(words[0]));
    }
  }

private:
  void need(bool isRight) const {
    if (!isRight) throw BADLINE{lines.number, lines.line};
  }

  // Some of the line's numbers, which must be whole.
  std::vector<int> whole(size_t from, size_t count) const {
    // Subtracting instead of adding from and count keeps the test free of overflow. A count of 0
    // right at the end is allowed and gives an empty list.
    need(from <= number.size() && count <= number.size() - from);
    std::vector<int> values;
    for (size_t k = from; k < from + count; ++k) {
      // The bound comes before the conversion, since 2e9 still fits an int. NaN fails the
      // comparison and is refused too.
      need(std::abs(number[k]) < 2e9 && number[k] == std::floor(number[k]));
      values.push_back(int(number[k]));
    }
    return values;
  }

  // A false result and a failed need inside whole end the same way, with the current line reported
  // as bad.
  [[nodiscard]] bool makeCall(std::string_view key) {
    const size_t count = number.size();
    if (key == "STAGES") return count == 1 && QSsetNumStages(handle, whole(0, 1)[0]) == 0;
    if (key == "COLUMNSTAGES")
      return count == size_t(model.problem.columns()) &&
             QSloadVariableStages(handle, whole(0, count).data()) == 0;
    if (key == "ROWSTAGES")
      return count == size_t(model.problem.rows()) &&
             QSloadConstraintStages(handle, whole(0, count).data()) == 0;
    // The stage lists above may be empty for a core without columns or rows. All keys below look
    // at the first or last number, which must exist.
    if (count == 0) return false;
    if (key == "PARAMETERSTAGES")
      return number.back() == -1 && QSloadStocParData(handle, whole(0, count).data(), nullptr) == 0;
    if (key == "TABLE") return addTable();
    if (key == "DISTRIBUTION")
      return count > 2 && QSaddParamDistIndep(handle, -1, -1, whole(0, 1)[0], whole(1, 1)[0], int(count) - 2,
                                              &number[2], 0) == 0;
    if (key == "CORRELATIONS") return addCorrelations();
    if (key == "CHANCESET")
      return count > 3 && QSaddChanceConstraint(handle, whole(0, 1)[0], int(count) - 3,
                                                whole(3, count - 3).data(), number[1], number[2]) == 0;
    // The number is compared as a double with the permitted parameters, so 1.5 matches none and
    // the conversion to int loses nothing.
    if (key == "SAMPLING")
      return count == 2 && std::count(std::begin(SAMPLING), std::end(SAMPLING), number[0]) &&
             QSsetModelStocIntParameter(handle, int(number[0]), whole(1, 1)[0]) == 0;
    if (key != "SAMPLESIZES" || number.back() != -1) return false;
    const int error = QSloadSampleSizes(handle, whole(0, count).data());
    // The writer puts this line into every file, even if it holds nothing but -1, so
    // ERR_NOSAMPLING doesn't make the file a bad one.
    return error == 0 || error == ERR_NOSAMPLING;
  }

  [[nodiscard]] bool addTable() {
    const std::vector<int> head = whole(0, 3); // stage, outcomes, parameters
    // Negative counts become 0 here, as they would turn into huge sizes otherwise.
    const size_t outcomes = std::max(head[1], 0), width = std::max(head[2], 0);
    // With 2 outcomes of 3 parameters the line must have 3 + 3 + 2 + 6 = 14 numbers.
    if (number.size() != 3 + width + outcomes + outcomes * width) return false;
    const std::vector<int> named = whole(3, width);
    std::vector<int> parameter, begin;
    // The call wants the parameters of each outcome by themselves, while the line names them once.
    // Parameters 4 and 5 with 3 outcomes give the begins 0, 2, 4 and the list 4 5 4 5 4 5, closed
    // by -1.
    for (size_t k = 0; k < outcomes; ++k) {
      begin.push_back(int(parameter.size()));
      parameter.insert(parameter.end(), named.begin(), named.end());
    }
    parameter.push_back(-1);
    const double* probability = number.data() + 3 + width;
    return QSaddDiscreteBlocks(handle, head[0], head[1], probability, begin.data(), nullptr, nullptr,
                               parameter.data(), probability + outcomes, 0) == 0;
  }

  [[nodiscard]] bool addCorrelations() {
    std::vector<int> first, second;
    std::vector<double> value;
    // Triples start behind the kind. A line that ends after the first number of a pair fails in
    // whole, and one that ends after the pair gives NAN instead of a read past the end.
    for (size_t k = 1; k < number.size(); k += 3) {
      const std::vector<int> pair = whole(k, 2);
      first.push_back(pair[0]);
      second.push_back(pair[1]);
      value.push_back(k + 2 < number.size() ? number[k + 2] : NAN);
    }
    // The size is the number of parameters that the model has by now, so the PARAMETERSTAGES line
    // has to come before this one.
    return QSloadCorrelationMatrix(handle, model.stochastic.parameters(), whole(0, 1)[0], int(first.size()),
                                   first.data(), second.data(), value.data()) == 0;
  }

  MODEL& model;
  const int handle;
  LINES lines;
  std::vector<std::string_view> words;
  std::vector<double> number;
};

} // namespace

int QSwriteSMPIFile(int handle, const char* core, const char* time, const char* stoc) {
  return reading(handle, [&](MODEL& model) -> int {
    const STOCHASTIC& data = model.stochastic;
    if (!data.stages) return ERR_NOTNOW;
    // Scenarios that were read as such don't follow from anything that could be written.
    if (std::count(data.isDistributed.begin(), data.isDistributed.end(), false)) return ERR_FORMAT;
    FILEWRITER files[] = {FILEWRITER(core), FILEWRITER(time), FILEWRITER(stoc)};
    writeMpi(model, files[0]);
    files[1].text = stageText(data);
    files[2].text = randomText(model);
    return FILEWRITER::finish({&files[0], &files[1], &files[2]});
  });
}

int QSreadSMPIFile(int handle, const char* core, const char* time, const char* stoc) {
  if (int error = readMpiCore(handle, core)) return error;
  return changing(handle, [&](MODEL& model) -> int {
    // Stages come before the random data, whose lines refer to them.
    for (const char* file : {time, stoc}) {
      std::string text;
      if (int error = readFile(file, text)) return error;
      if (int error = keepingBadLine(model, [&] { SMPIREADER(model, text).read(); })) return error;
    }
    return 0;
  });
}
