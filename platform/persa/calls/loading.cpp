// Loading a model: as instruction lists, all at once or row by row, and what belongs to it besides.
#include "platform/numerics/parallel.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/linearisation.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"
#include "platform/persa/model/text_file.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numeric>

using namespace persa;

namespace {

double bound(double value) {
  return std::clamp(value, -INFINITE, INFINITE);
}

// The columns of a new model. A binary one has the bounds 0 and 1, or tighter ones.
[[nodiscard]] int readColumns(const MODEL& model, PROBLEM& problem, int columns, const char* type,
                              const double* lower, const double* upper) {
  if (columns > 0 && !type) return ERR_VALUE;
  problem.columnType.assign(type, type + columns);
  problem.lower.resize(columns);
  problem.upper.resize(columns);
  std::atomic<bool> sound = true;
  RUNSTRETCHES(model.parameters.whole(PAR_THREADS), columns, [&](int first, int last) {
    for (int j = first; j < last; ++j) {
      double low = lower ? lower[j] : 0, high = upper ? upper[j] : INFINITE;
      if ((type[j] != 'C' && type[j] != 'I' && type[j] != 'B') || std::isnan(low) || std::isnan(high))
        sound = false;
      if (type[j] == 'B') {
        low = std::max(low, 0.0);
        high = std::min(high, 1.0);
      }
      problem.lower[j] = bound(low);
      problem.upper[j] = bound(high);
    }
  });
  return sound ? 0 : int(ERR_VALUE);
}

bool isRowType(char type) {
  return type && std::strchr("LEGN", type);
}

// The rows of a model as lists in one code.
struct ROWLISTS {
  int count;
  const char* type;
  const int *begin, *length;
  const int* code;
  int codeLength;
  const double* number;
  int numbers;

  bool contains(int from, int words) const { return from >= 0 && words >= 0 && from <= codeLength - words; }

  // References to columns in some of the rows: they have at most so many entries.
  int references(int first, int last) const {
    int count = 0;
    for (int row = first; row < last; ++row) {
      if (!contains(begin[row], length[row])) continue;
      for (const int *word = code + begin[row], *end = word + length[row]; word < end; ++word) {
        count += *word == SC_PUSHVAR;
        word += HASOPERAND(*word);
      }
    }
    return count;
  }
};

// Some of them, and what became of them: a failure, and the row where it happened.
struct ROWRANGE {
  int first, last;
  int error = 0, errorRow = -2;
};

// Only the thread that loads may ask whether to go on.
void readRange(MODEL& model, ROWREADER& reader, const ROWLISTS& lists, ROWRANGE& range, bool asks) {
  reader.readFrom(lists.code, lists.number, lists.numbers);
  for (int row = range.first; row < range.last; ++row) {
    int begin = lists.begin[row], length = lists.length[row];
    range.error = !lists.contains(begin, length) ? int(ERR_LIST)
                  : !isRowType(lists.type[row])  ? int(ERR_VALUE)
                                                 : reader.addRow(lists.type[row], begin, length);
    if (range.error) {
      range.errorRow = row;
      return;
    }
    if (asks && row % 1024 == 0 && mustStop(model, 0)) {
      range.error = model.stopCode;
      return;
    }
  }
}

// Cuts the rows into ranges of about the same number of words.
std::vector<ROWRANGE> cutRows(const ROWLISTS& lists, int64_t words, int count) {
  std::vector<ROWRANGE> ranges;
  int64_t seen = 0;
  for (int row = 0, first = 0; row < lists.count; ++row) {
    seen += lists.length[row];
    if (row + 1 < lists.count && seen * count < words) continue;
    ranges.push_back({first, row + 1});
    first = row + 1;
    seen = 0;
  }
  return ranges;
}

// Reads all rows, those of a large model on as many threads as it may use.
ROWRANGE readRows(MODEL& model, ROWREADER& reader, const ROWLISTS& lists) {
  constexpr int64_t MINWORDS = 1 << 18;
  int64_t words = std::accumulate(lists.length, lists.length + lists.count, int64_t{0});
  int threads = model.parameters.whole(PAR_THREADS);
  if (threads > 1 && words >= MINWORDS) {
    std::vector<ROWRANGE> ranges = cutRows(lists, words, 2 * threads);
    const int count = int(ranges.size());
    std::vector<int> entry(count + 1);
    RUNPIECES(threads, count,
              [&](int i) { entry[i + 1] = lists.references(ranges[i].first, ranges[i].last); });
    std::partial_sum(entry.begin(), entry.end(), entry.begin());
    reader.makeRoom(lists.count, entry[count]);
    std::vector<ROWREADER> parts;
    for (int i = 0; i < count; ++i) parts.emplace_back(model, reader, ranges[i].first, entry[i]);
    RUNPIECES(threads, count, [&](int i) { readRange(model, parts[i], lists, ranges[i], ONMAINTHREAD()); });
    auto failed = std::find_if(ranges.begin(), ranges.end(), [](const ROWRANGE& r) { return r.error; });
    if (failed == ranges.end()) {
      reader.takeParts(parts);
      return ROWRANGE{};
    }
    if (failed->error != ERR_NOTNOW) return *failed;
  }
  reader.expect(lists.count, std::clamp<int64_t>(words, 0, lists.codeLength));
  ROWRANGE all{0, lists.count};
  readRange(model, reader, lists, all, true);
  return all;
}

[[nodiscard]] int loadPoint(MODEL& model, std::vector<double> MODEL::*point, const double* x) {
  if (!x) return ERR_VALUE;
  (model.*point).assign(x, x + model.problem.columns());
  return 0;
}

[[nodiscard]] int loadPartOfPoint(MODEL& model, std::vector<double> MODEL::*point, int count,
                                  const int* column, const double* x) {
  if (count < 0 || (count > 0 && (!column || !x))) return ERR_VALUE;
  int columns = model.problem.columns();
  for (int i = 0; i < count; ++i)
    if (column[i] < 0 || column[i] >= columns) return ERR_INDEX;
  (model.*point).assign(columns, NAN);
  for (int i = 0; i < count; ++i) (model.*point)[column[i]] = x[i];
  return 0;
}

} // namespace

int QSloadNLPCode(int handle, int rows, int objectives, int columns, int numbers, const int* sense,
                  const char* rowType, const char* colType, const int* code, int codeLength, const int*,
                  const double* number, const double* start, const int* objBegin, const int* objLength,
                  const int* rowBegin, const int* rowLength, const double* lower, const double* upper) {
  return changing(handle, [&](MODEL& model) -> int {
    if (rows < 0 || columns < 0 || numbers < 0 || codeLength < 0 || objectives < 0 || objectives > 1 ||
        (rows > 0 && (!rowType || !rowBegin || !rowLength)) || (objectives && (!objBegin || !objLength)) ||
        (codeLength > 0 && !code) || (numbers > 0 && !number))
      return ERR_VALUE;
    if (std::any_of(number, number + numbers, [](double value) { return std::isnan(value); }))
      return ERR_VALUE;
    PROBLEM problem;
    problem.sense = objectives && sense && *sense < 0 ? -1 : 1;
    if (int error = readColumns(model, problem, columns, colType, lower, upper)) return error;

    WORKING working(model, -1);
    ROWREADER reader(model, std::move(problem));
    reader.readFrom(code, number, numbers);
    const ROWLISTS lists{rows, rowType, rowBegin, rowLength, code, codeLength, number, numbers};
    if (objectives) {
      int error =
          lists.contains(*objBegin, *objLength) ? reader.addObjective(*objBegin, *objLength) : int(ERR_LIST);
      if (error) {
        model.result.errorRow = -1;
        return error;
      }
    }
    if (ROWRANGE read = readRows(model, reader, lists); read.error) {
      if (read.errorRow >= 0) model.result.errorRow = read.errorRow;
      return read.error;
    }
    auto read = std::make_shared<PROBLEM>(reader.finish());
    const LINEARISATION linear = linearise(model, *read);
    if (!linear.problem) {
      takeProblem(model, std::move(*read), start);
      return 0;
    }
    std::vector<double> whole(linear.problem->columns(), NAN);
    if (start) std::copy_n(start, columns, whole.begin());
    takeProblem(model, std::move(*linear.problem), start ? whole.data() : nullptr);
    model.bending = read;
    model.hasAssumedBounds = linear.hasAssumedBounds;
    return 0;
  });
}

int QSloadLPInstRowWise(int handle, int rows, int objectives, int columns, const char* colType, const int*,
                        const double* start, const double* lower, const double* upper) {
  return changing(handle, [&](MODEL& model) -> int {
    if (rows < 0 || objectives < 0 || objectives > 1 || columns < 0) return ERR_VALUE;
    PROBLEM problem;
    if (int error = readColumns(model, problem, columns, colType, lower, upper)) return error;
    model.rowNumbers.clear();
    model.rowWise = std::make_shared<ROWREADER>(model, std::move(problem));
    model.start.clear();
    if (start) model.start.assign(start, start + columns);
    return 0;
  });
}

int QSaddLRWNumbers(int handle, int count, const double* number, const int*) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.rowWise) return ERR_NOTNOW;
    if (count < 0 || (count > 0 && !number)) return ERR_VALUE;
    if (std::any_of(number, number + count, [](double value) { return std::isnan(value); })) return ERR_VALUE;
    model.rowNumbers.insert(model.rowNumbers.end(), number, number + count);
    return 0;
  });
}

namespace {

// Has a list of the rows read that are added one by one.
template <class ADD>
int addList(int handle, int length, const int* code, ADD add) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.rowWise) return ERR_NOTNOW;
    if (length < 0 || (length > 0 && !code)) return ERR_VALUE;
    model.rowWise->readFrom(code, model.rowNumbers.data(), int(model.rowNumbers.size()));
    return add(*model.rowWise);
  });
}

} // namespace

int QSaddLRWobjective(int handle, int sense, int length, const int* code, int* index) {
  return addList(handle, length, code, [&](ROWREADER& reader) {
    int error = reader.addObjective(0, length, true);
    if (error) return error;
    reader.problem.sense = sense < 0 ? -1 : 1;
    if (index) *index = -1;
    return 0;
  });
}

int QSaddLRWconstraint(int handle, char type, int length, const int* code, int* index) {
  return addList(handle, length, code, [&](ROWREADER& reader) -> int {
    if (!isRowType(type)) return ERR_VALUE;
    if (int error = reader.addRow(type, 0, length, true)) return error;
    if (index) *index = reader.problem.rows() - 1;
    return 0;
  });
}

int QSbuildLRWModel(int handle) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.rowWise) return ERR_NOTNOW;
    std::vector<double> start = std::move(model.start);
    takeProblem(model, model.rowWise->finish(), start.empty() ? nullptr : start.data());
    model.rowWise.reset();
    model.rowNumbers = {};
    return 0;
  });
}

int QSloadVarStartPoint(int handle, const double* x) {
  return changing(handle, [&](MODEL& model) { return loadPoint(model, &MODEL::start, x); });
}
int QSloadMIPVarStartPoint(int handle, const double* x) {
  return changing(handle, [&](MODEL& model) { return loadPoint(model, &MODEL::mipStart, x); });
}
int QSloadVarStartPointPartial(int handle, int count, const int* column, const double* x) {
  return changing(handle,
                  [&](MODEL& model) { return loadPartOfPoint(model, &MODEL::start, count, column, x); });
}
int QSloadMIPVarStartPointPartial(int handle, int count, const int* column, const double* x) {
  return changing(handle,
                  [&](MODEL& model) { return loadPartOfPoint(model, &MODEL::mipStart, count, column, x); });
}

int QSloadVarPriorities(int handle, const int* priority) {
  return changing(handle, [&](MODEL& model) {
    PROBLEM& problem = model.problem;
    problem.priority.clear();
    if (priority) problem.priority.assign(priority, priority + problem.columns());
    return 0;
  });
}

int QSloadSETSData(int handle, int sets, const char* type, const int* cardinality, const int* begin,
                   const int* column) {
  return changing(handle, [&](MODEL& model) -> int {
    if (sets < 0 || (sets > 0 && (!type || !begin || !column))) return ERR_VALUE;
    SETS loaded;
    for (int set = 0; set < sets; ++set) {
      if (type[set] < SET_SOS1 || type[set] > SET_CARDINALITY || begin[set] < 0 ||
          begin[set + 1] < begin[set] ||
          (type[set] == SET_CARDINALITY && (!cardinality || cardinality[set] < 0)))
        return ERR_VALUE;
      loaded.kind.push_back(type[set]);
      loaded.cardinality.push_back(cardinality ? cardinality[set] : 0);
      for (int k = begin[set]; k < begin[set + 1]; ++k) {
        if (column[k] < 0 || column[k] >= model.problem.columns()) return ERR_INDEX;
        loaded.column.push_back(column[k]);
      }
      loaded.begin.push_back(int(loaded.column.size()));
    }
    model.problem.sets = std::move(loaded);
    return 0;
  });
}

int QSloadSemiContData(int handle, int count, const int* column, const double* lower, const double* upper) {
  return changing(handle, [&](MODEL& model) -> int {
    if (count < 0 || (count > 0 && (!column || !lower || !upper))) return ERR_VALUE;
    std::vector<SEMICONTINUOUS> loaded;
    std::vector<bool> seen(model.problem.columns());
    for (int i = 0; i < count; ++i) {
      if (column[i] < 0 || column[i] >= model.problem.columns()) return ERR_INDEX;
      if (seen[column[i]]) return ERR_SEMITWICE;
      seen[column[i]] = true;
      if (!(lower[i] <= upper[i]) || lower[i] <= -INFINITE || lower[i] >= INFINITE) return ERR_SEMIBOUNDS;
      loaded.push_back({column[i], lower[i], bound(upper[i])});
    }
    model.problem.semicontinuous = std::move(loaded);
    return 0;
  });
}

int QSsetConstraintProperty(int handle, int row, int property) {
  return changing(handle, [&](MODEL& model) -> int {
    PROBLEM& problem = model.problem;
    if (row < 0 || row >= problem.rows()) return ERR_INDEX;
    problem.rowProperty.resize(problem.rows());
    problem.rowProperty[row] = property;
    return 0;
  });
}
