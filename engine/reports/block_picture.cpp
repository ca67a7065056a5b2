/*
 * Draws the generated matrix as text with one character for each coefficient, cut into pages of as
 * many columns as the line holds. First prepare reads the matrix back, settles the order of rows
 * and columns and sorts the entries by row; draw then only walks through them. It relies on the
 * entries of a row standing in the order of their drawn columns, since it keeps one position per
 * row and moves it forward from page to page.
 */
#include "engine/reports/block_picture.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/kept.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/generator/matrix_order.h"
#include "engine/generator/read_back.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/matrix_names.h"
#include "engine/messages/errmsh.h"
#include "engine/session/interrupts.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"

namespace {

struct ENTRY {
  int place; // of its column, from 0
  bool open; // has no number: nonlinear or random
  double value;
};

// The matrix in the order in which it is drawn. Rows count as they are read back: 1 is the objective.
struct DRAWING {
  std::vector<std::string> columns; // their names
  std::vector<int> rows;
  std::vector<std::string> rownames;
  std::vector<std::vector<ENTRY>> entries; // by row number
  std::set<std::pair<int, int>> random;    // row number and column of the library, -1: the right-hand side
};

void findRandom(const ENGINESTATE& state, DRAWING& drawing) {
  int count = 0;
  // The first call asks for the count alone, so that the arrays can be sized. If it fails, the set
  // stays empty and the picture is drawn without random places.
  if (state.stoch.SPMODE < 0 || QSgetRandomElements(state.gen.QSMODEL, &count, nullptr, nullptr) != 0) return;
  std::vector<int> row(count), column(count);
  LIBSURE("QSgetRandomElements", QSgetRandomElements(state.gen.QSMODEL, nullptr, row.data(), column.data()));
  // The library's row 0 becomes row number 2, since 1 is the objective. Columns stay as they are,
  // -1 included.
  for (int k = 0; k < count; ++k) drawing.random.insert({row[k] + 2, column[k]});
}

FAILURE prepare(ENGINESTATE& state, int kind, int blocks, DRAWING& drawing) {
  if (!state.gen.RBCOEF)
    if (const FAILURE failure = GETSOLVERMODEL(state)) return failure;
  const std::vector<std::string> columns = GETNOPT(state, true), rows = GETNOPT(state, false);
  MATRIXORDER order;
  if (kind > 0) {
    if (const FAILURE failure = GETPERM(state, kind, blocks, order)) return failure;
  } else {
    order.columns.resize(columns.size());
    // The first name is the objective's, which has no part in the order and is put in front below.
    order.rows.resize(rows.size() - 1);
    std::iota(order.columns.begin(), order.columns.end(), 0);
    std::iota(order.rows.begin(), order.rows.end(), 0);
  }

  if (state.rows.OBJROW != 0) {
    drawing.rows.push_back(1);
    drawing.rownames.push_back(rows[0]);
  }
  for (int i : order.rows) {
    // Skips the objective and the NDUMMY rows behind it: with NDUMMY at 1, row 0 of the order is
    // row number 3.
    drawing.rows.push_back(i + 2 + state.gen.NDUMMY);
    drawing.rownames.push_back(rows[i + 1]);
  }
  // Row numbers serve as indices directly, hence one entry more than there are rows.
  drawing.entries.resize(state.gen.NROWS + 1);
  findRandom(state, drawing);
  auto coef = reals(state, state.gen.RBCOEF);
  auto row = ints(state, state.gen.RBROW), start = ints(state, state.gen.RBCOLSTART);
  for (size_t place = 0; place < columns.size(); ++place) {
    // The read-back arrays count columns from 1, the order and the random elements from 0.
    const int j = order.columns[place] + 1;
    drawing.columns.push_back(columns[j - 1]);
    for (int k = start[j]; k < start[j + 1]; ++k) {
      // A negative row number marks a coefficient without a fixed value; the sign has to go before
      // it can be an index.
      const int number = std::abs(row[k]);
      const bool open = row[k] < 0 || drawing.random.contains({number, j - 1});
      // Filling in the order of the drawn columns leaves each row sorted by place, on which draw
      // depends.
      drawing.entries[number].push_back({int(place), open, coef[k]});
    }
  }
  return 0;
}

int longest(const std::vector<std::string>& names) {
  size_t length = 0;
  for (const std::string& name : names) length = std::max(length, name.size());
  return int(length);
}

// Dots that lead the eye: in every third row at every third column, in the others at every sixth character.
void drawGrid(std::string& line, size_t first, int columns, size_t row) {
  line.resize(first + 2 * columns, ' ');
  for (size_t at = first; at < line.size(); at += (row + 1) % 3 == 0 ? 3 : 6) line[at] = '\'';
}

std::string rightHandSide(const ENGINESTATE& state, const DRAWING& drawing, int row) {
  const int type = ints(state, state.gen.RBROWTYPE)[row];
  // For the objective the sign of the type tells the direction, not a relation.
  if (row == 1) return type > 0 ? " MIN" : " MAX";
  const char relation = type == 0 ? '=' : type > 0 ? '<' : '>';
  const double value = reals(state, state.gen.RBRHS)[row];
  // That of a nonlinear row stands in its formula.
  const std::vector<ENTRY>& entries = drawing.entries[row];
  // A right-hand side of 0 beside an open entry is shown as ?, while any other value is shown even
  // then.
  const bool inside = value == 0 && std::any_of(entries.begin(), entries.end(),
                                                [](const ENTRY& entry) { return entry.open; });
  if (inside || drawing.random.contains({row, -1})) return {' ', relation, ' ', '?'};
  // Zero is handled here because MAGNITUDECODE would give it Z, the letter of the tiniest numbers.
  return {' ', relation, value < 0 ? '-' : ' ', value == 0 ? '0' : MAGNITUDECODE(value)};
}

// Names may push a line beyond the width of the output; its coefficients count more.
void writeWhole(ENGINESTATE& state, const std::string& line) {
  // The caller has already copied LINLEN, so the page keeps its number of columns.
  KEPT width(state.options.LINLEN, HUGECOUNT);
  WRITELINE(state, state.io.DIVERTFILE, line);
}

void draw(ENGINESTATE& state, const DRAWING& drawing) {
  // GAPS counts the two blanks before a row's name and the colon and blank behind it; SIDE is the
  // length of what rightHandSide returns.
  constexpr int GAPS = 4, SIDE = 4, FEWEST = 3;
  const int unit = state.io.DIVERTFILE, width = state.options.LINLEN, columns = int(drawing.columns.size());
  const int label = std::min(longest(drawing.rownames), width / 2), height = longest(drawing.columns);
  const bool maximise = MAXIMISES(state);
  std::vector<size_t> next(drawing.entries.size()); // entry of each row
  for (int drawn = 0; drawn < columns;) {
    if (INTERRUPTED(state)) return;
    // A width of 80 with labels of 8 leaves room for (80 - 8 - 4) / 2 = 34 columns. On a very
    // narrow line FEWEST still lets the loop advance.
    int count = std::min(columns - drawn, std::max((width - label - GAPS) / 2, FEWEST));
    bool last = drawn + count == columns;
    // With 34 columns left on that line, 12 + 68 + 4 = 84 exceeds 80, so two of them move on. The
    // test of count keeps at least FEWEST here.
    if (last && label + GAPS + 2 * count + SIDE > width && count > FEWEST + 1) {
      count -= 2; // they stand on the next page, with the right-hand sides
      last = false;
    }
    WRITEBLANKLINES(state, unit, 1);
    for (int line = 0; line < height; ++line) {
      std::string text(label + GAPS, ' ');
      for (int c = drawn; c < drawn + count; ++c) {
        const std::string& name = drawing.columns[c];
        const int letter = line - height + int(name.size());
        text += {letter < 0 ? ' ' : name[letter], ' '};
      }
      writeWhole(state, text);
    }
    WRITEBLANKLINES(state, unit, 1);
    for (size_t i = 0; i < drawing.rows.size(); ++i) {
      const int row = drawing.rows[i];
      const std::string& name = drawing.rownames[i];
      std::string line = "  " + std::string(std::max(label - int(name.size()), 0), ' ') + name + ": ";
      const size_t first = line.size();
      // Must come before the coefficients, which overwrite the dots.
      drawGrid(line, first, count, i);
      // k refers to the row's own position, so the next page carries on where this one stopped.
      for (size_t& k = next[row];
           k < drawing.entries[row].size() && drawing.entries[row][k].place < drawn + count; ++k) {
        const ENTRY& entry = drawing.entries[row][k];
        // When the model maximises, the objective's coefficients are drawn with the opposite of
        // the sign in which they were read back.
        const double value = row == 1 && maximise ? -entry.value : entry.value;
        const size_t at = first + 2 * (entry.place - drawn);
        // The sign takes the gap to the left of the column; at the first column that is the blank
        // behind the colon.
        if (value < 0 && !entry.open) line[at - 1] = '-';
        line[at] = entry.open ? '?' : MAGNITUDECODE(value);
      }
      if (last) line += rightHandSide(state, drawing, row);
      writeWhole(state, line);
    }
    drawn += count;
  }
}

} // namespace

char MAGNITUDECODE(double value) {
  value = std::fabs(value);
  if (value >= 1 && value <= 9 && value == std::floor(value)) return char('0' + int(value));
  constexpr double BANDS[] = {1e-6, 1e-5, 1e-4, 1e-3, 0.01, 0.1, 1, 10, 100, 1e3, 1e4, 1e5, 1e6};
  // The index is the number of limits that the value has reached: 0.5 reaches six and gives T, 2.5
  // gives A, and 1e6 or more gives G. There is one letter more than there are limits, for values
  // below the first.
  return "ZYXWVUTABCDEFG"[std::upper_bound(std::begin(BANDS), std::end(BANDS), value) - BANDS];
}

void BLOCKPICTURE(ENGINESTATE& state, int kind, int blocks) {
  WINDOZ(state.host.GUICONTEXT);
  DRAWING drawing;
  // A failure is raised before anything has been drawn, and the closing lines are left out as
  // well.
  if (const FAILURE failure = prepare(state, kind, blocks, drawing)) return ERRMSH(state, failure);
  draw(state, drawing);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  PRINTB();
}
