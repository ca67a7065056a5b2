/*
 * Adds rows for the matrices in HPOSDLIST behind those already in the scalar store. readMatrix
 * finds the variable at each place of the square; EXPANSION then writes one 'G' row over the lower
 * triangle and an 'E' row for each mirrored pair. POSDROW keeps where each matrix begins, which
 * lets POSDTEXT find the matrix of a constraint.
 */
#include "engine/scalarisation/semidefinite_rows.h"

#include <algorithm>

#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/messages/display_names.h"
#include "platform/numerics/scalar_opcodes.h"

namespace {

// The variables of a square matrix by row and column from 0; 0 where the set has no member.
struct MATRIX {
  int order = 0;
  std::vector<int> variables;
  int& at(int row, int column) { return variables[size_t(row) * order + column]; }
};

[[nodiscard]] bool readMatrix(const ENGINESTATE& state, int attribute, MATRIX& matrix) {
  const SETSTATE& sets = state.sets;
  const int set = ints(state, sets.ATTRSET)[attribute];
  auto members = ints(state, sets.SETMEMBERCOUNT), firstattribute = ints(state, sets.SETATTRSTART);
  auto parents = ints(state, sets.PRIMPARENTS);
  const int parent = ints(state, sets.SETPARSTART)[set],
            width = firstattribute[set + 1] - firstattribute[set];
  // A member's attributes have consecutive variables: with width 3, a set starting at 10 and its
  // second attribute, `first` is 11 and member 2 has variable 14.
  const int first = ints(state, sets.SETVARSTART)[set] + attribute - firstattribute[set];
  matrix.order = members[parents[parent]];
  if (members[parents[parent + 1]] != matrix.order) return false;
  matrix.variables.assign(size_t(matrix.order) * matrix.order, 0);
  int below = 0, above = 0;
  for (int member = 1; member <= members[set]; ++member) {
    int tuple[49];
    MEMBERTUPLE(state, set, member, tuple);
    matrix.at(tuple[1] - 1, tuple[2] - 1) = first + (member - 1) * width;
    below += tuple[1] > tuple[2];
    above += tuple[1] < tuple[2];
  }
  const int triangle = matrix.order * (matrix.order - 1) / 2;
  // Elements on one side of the diagonal only are accepted even with gaps, which stay 0; with both
  // sides, each must be full. For order 3, 3 below and 2 above are refused.
  return below == 0 || above == 0 || (below == triangle && above == triangle);
}

class EXPANSION {
public:
  EXPANSION(ENGINESTATE& state)
      : state(state), store(state.scalar), columns(state), value(reals(state, state.vars.VARPOINT)) {}

  void add(MATRIX& matrix) {
    state.vars.POSDROW.push_back(int(store.ROWTYPECHAR.size()));
    begin('G');
    for (int i = 0; i < matrix.order; ++i)
      for (int j = 0; j <= i; ++j) push(matrix.at(i, j) != 0 ? matrix.at(i, j) : matrix.at(j, i));
    word(SC_EP_POSD, matrix.order * (matrix.order + 1) / 2);
    end();
    for (int i = 0; i < matrix.order; ++i)
      for (int j = 0; j < i; ++j) {
        // An element without its mirror needs no equation: the 'G' row took whichever of the two
        // exists.
        if (matrix.at(i, j) == 0 || matrix.at(j, i) == 0) continue;
        begin('E');
        push(matrix.at(i, j));
        push(matrix.at(j, i));
        store.SCALARINS.push_back(SC_MINUS);
        end();
        ++state.gen.NPOSDROWS;
      }
  }

private:
  void begin(char type) {
    store.ROWTYPECHAR.push_back(type);
    store.ROWINSSTART.push_back(int(store.SCALARINS.size()));
  }
  void end() {
    store.ROWINSLEN.push_back(int(store.SCALARINS.size()) - store.ROWINSSTART.back());
    store.NSCALARINS = int(store.SCALARINS.size());
  }
  void word(int opcode, int operand) {
    store.SCALARINS.push_back(opcode);
    store.SCALARINS.push_back(operand);
  }
  void push(int variable) {
    // A variable that is no column goes in as its VARPOINT value, a gap as 0. NSCALARCONST must
    // equal the size of SCALARCONST here, since it becomes the operand.
    if (variable != 0 && columns.holds(columns.column(variable)))
      return word(SC_PUSHVAR, columns.column(variable));
    word(SC_PUSHNUM, store.NSCALARCONST++);
    store.SCALARCONST.push_back(variable == 0 ? 0 : value[variable]);
  }

  ENGINESTATE& state;
  SCALARSTATE& store;
  const COLUMNORDER columns;
  const VIEW<double> value;
};

} // namespace

int EXPANDPOSD(ENGINESTATE& state) {
  state.gen.NPOSDROWS = 0;
  state.vars.POSDROW.clear();
  EXPANSION expansion(state);
  MATRIX matrix;
  for (int attribute : state.vars.HPOSDLIST) {
    if (!readMatrix(state, attribute, matrix)) return EXPAND_NOMATRIX;
    expansion.add(matrix);
  }
  return EXPAND_DONE;
}

std::string POSDTEXT(const ENGINESTATE& state, int constraint) {
  const std::vector<int>& first = state.vars.POSDROW;
  // POSDROW ascends, and the last entry not above the constraint counts: with 10 and 14,
  // constraint 12 gives matrix 0. A constraint below the first entry must not be passed.
  const auto matrix = std::upper_bound(first.begin(), first.end(), constraint) - first.begin() - 1;
  return "@POSD( " + GETNAME(state, state.sets.ATTRNAMES, state.vars.HPOSDLIST[matrix]) + ")";
}
