/*
 * Turns a matrix stored by lines into one stored by its other index, and tells whether a problem
 * has integers and which kind its hardest row or objective is.
 */
#include "platform/persa/model.h"

#include <algorithm>

namespace persa {

MATRIX transposed(const MATRIX& matrix, int otherLines) {
  MATRIX result;
  result.begin.assign(otherLines + 1, 0);
  result.index.resize(matrix.nonzeros());
  result.value.resize(matrix.nonzeros());
  for (int line : matrix.index) ++result.begin[line + 1];
  for (int line = 0; line < otherLines; ++line) result.begin[line + 1] += result.begin[line];
  // begin must stay as it is, so a copy moves on as entries arrive. The old lines come in rising
  // order, which leaves each new line sorted.
  std::vector<int> next(result.begin.begin(), result.begin.end() - 1);
  for (int line = 0; line < matrix.lines(); ++line)
    for (int i = matrix.begin[line]; i < matrix.begin[line + 1]; ++i) {
      int to = next[matrix.index[i]]++;
      result.index[to] = line;
      result.value[to] = matrix.value[i];
    }
  return result;
}

bool PROBLEM::hasIntegers() const {
  return std::any_of(columnType.begin(), columnType.end(), [](char type) { return type != 'C'; });
}

ROWKIND PROBLEM::kind() const {
  ROWKIND worst = objectiveKind;
  for (ROWKIND kind : rowKind) worst = std::max(worst, kind);
  return worst;
}

} // namespace persa
