/*
 * Lays out an attribute's values, or the membership of a set, as a text table with the last
 * `across` dimensions as columns and the others as rows. WRITEATTRTABLE collects the member names
 * of each dimension, measures all cells for a common width, and then hands finished lines to a
 * callback, block by block. Indices run from 1 in display order, and `order` maps them to the
 * set's own dimensions. TABLELINES gathers these lines into a list, and TABLEOBJECT gives the item
 * that the table shows.
 */
#include "engine/datalinks/attribute_table.h"

#include <algorithm>
#include <cmath>

#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

namespace {

constexpr int MAXDIMENSIONS = 16, GAP = 2;

// Steps the indices from first to last-1 like an odometer, the last one fastest; false behind the end.
bool advance(std::vector<int>& index, const std::vector<int>& size, int first, int last) {
  for (int k = last - 1; k >= first; --k) {
    if (++index[k] <= size[k]) return true;
    index[k] = 1;
  }
  return false;
}

} // namespace

FAILURE WRITEATTRTABLE(ENGINESTATE& state, int set, int place, const std::vector<int>& order, int across,
                       bool found, const std::function<void(const std::string&)>& line) {
  int dimension = int(order.size());
  // The tuple in `cell` has room for this many indices.
  if (dimension > MAXDIMENSIONS) {
    state.errors.ERRARG[1] = MAXDIMENSIONS;
    return MSG_TABLEDIMENSION;
  }
  bool primitive = OBJECTDIM(state, set) < 1;
  std::vector<std::vector<std::string>> names(dimension);
  std::vector<int> size(dimension);
  for (int k = 0; k < dimension; ++k) {
    // A primitive set is its own single dimension; another set takes the parent that order[k]
    // names, counted from 1.
    int parent =
        primitive
            ? set
            : ints(state, state.sets.PRIMPARENTS)[ints(state, state.sets.SETPARSTART)[set] + order[k] - 1];
    size[k] = ints(state, state.sets.SETMEMBERCOUNT)[parent];
    for (int member = 1; member <= size[k]; ++member)
      names[k].push_back(GETMEMBERNAME(state, parent, member));
  }
  // An empty dimension leaves no cells, and the loops below visit index 1 before they test
  // anything.
  if (std::find(size.begin(), size.end(), 0) != size.end()) return 0;

  auto longest = [](const std::vector<std::string>& texts) {
    size_t most = 0;
    for (auto& text : texts) most = std::max(most, text.size());
    return int(most);
  };
  auto cell = [&](const std::vector<int>& index) -> std::string {
    int tuple[MAXDIMENSIONS];
    // Puts display indices back into the set's order: with order {2,1}, the indices (3,5) look up
    // the tuple (5,3). Combinations that are not members give an empty cell.
    for (int k = 0; k < dimension; ++k) tuple[primitive ? 0 : order[k] - 1] = index[k];
    int member = primitive ? tuple[0] : SETHASHFIND(state, set, tuple);
    if (member < 1) return {};
    if (place == 0) return "X";
    const int variable = MEMBERVARIABLE(state, set, member, place);
    double value = found ? READVALUE(state, variable) : SHOWNVALUE(state, variable);
    if (std::isnan(value)) return {};
    ZEROTOL(state, value);
    std::string text = FORMATVALUEFIELD(state, value, MAXFIELDWIDTH, false);
    if (text.ends_with("E+00")) text.resize(text.size() - 4);
    return text.substr(text.find_first_not_of(' '));
  };

  // One width for all cells: the longest value or heading.
  int down = dimension - across;
  int width = 0;
  for (int k = down; k < dimension; ++k) width = std::max(width, longest(names[k]));
  std::vector<int> index(dimension, 1);
  // Goes through every combination, not just the first block, so that all blocks get the same
  // column width.
  do width = std::max(width, int(cell(index).size()));
  while (advance(index, size, 0, dimension));
  width += GAP;

  std::string margin;
  for (int k = 0; k < down; ++k) margin += std::string(longest(names[k]) + GAP, ' ');
  // With `across` 0 this stays 1: a single column of values without headings.
  int columns = 1;
  for (int k = down; k < dimension; ++k) columns *= size[k];
  // With LINLEN 80, a margin of 17 and a width of 10, 60 / 10 = 6 columns fit; 14 columns then
  // make blocks of 6, 6 and 2.
  int fitting = (state.options.LINLEN - 3 - int(margin.size())) / width;
  if (fitting < 1) return MSG_WIDEREPORT;

  // Columns that do not fit beside one another go on in further blocks.
  std::vector<int> start(dimension, 1);
  for (int first = 0; first < columns; first += fitting) {
    int last = std::min(first + fitting, columns);
    if (first > 0) line("");
    std::vector<std::string> headings(across, margin);
    // `start` holds the column indices of the block's first column. Writing the headings moves
    // `next` on to where the following block begins.
    std::vector<int> next = start;
    for (int c = first; c < last; ++c) {
      for (int k = 0; k < across; ++k) headings[k] += FLUSHRIGHT(names[down + k][next[down + k] - 1], width);
      advance(next, size, down, dimension);
    }
    for (auto& heading : headings) line(heading);
    std::vector<int> row = start;
    bool more = true;
    while (more) {
      std::string text;
      for (int k = 0; k < down; ++k)
        text += FLUSHRIGHT(names[k][row[k] - 1], longest(names[k])) + std::string(GAP, ' ');
      std::vector<int> at = row;
      for (int c = first; c < last; ++c) {
        text += FLUSHRIGHT(cell(at), width);
        // Steps the column indices only, so the row's own indices hold for the whole line.
        advance(at, size, down, dimension);
      }
      line(text);
      // Without row dimensions this is false at once, after one line.
      more = advance(row, size, 0, down);
    }
    start = next;
  }
  return 0;
}

LISTITEM TABLEOBJECT(const ENGINESTATE& state, const TABLELAYOUT& layout) {
  if (layout.place == 0) return {ITEM_SET, layout.set, {}};
  // A set's attributes are numbered in sequence: start 10 and place 4 give 13.
  return {ITEM_ATTR, ints(state, state.sets.SETATTRSTART)[layout.set] + layout.place - 1, {}};
}

FAILURE TABLELINES(ENGINESTATE& state, const TABLELAYOUT& layout, LISTTABLE& lines) {
  const int dimension = int(layout.order.size());
  std::vector<CELL> cells;
  const int message =
      WRITEATTRTABLE(state, layout.set, layout.place, layout.order, dimension == 1 ? 0 : layout.across, true,
                     [&](const std::string& line) { cells.emplace_back(line); });
  // WRITEATTRTABLE fails only before its first line, so a message comes with no cells.
  lines = RESULTTABLE(std::move(cells), 1);
  return message;
}
