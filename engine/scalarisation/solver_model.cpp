/*
 * Passes row properties and names to the solver library and fetches objective and constraint
 * ranges from it, for the model whose handle QSMODEL holds. That model must exist before any of
 * these functions is called; they don't call one another. ROWORDER and COLUMNORDER translate
 * between the library's positions and the model's own rows and variables.
 */
#include "engine/scalarisation/solver_model.h"

#include <algorithm>

#include "engine/core/numbering.h"
#include "engine/messages/display_names.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/solver_callbacks.h"
#include "engine/session/title.h"

OTHERMODEL::~OTHERMODEL() {
  // QSMODEL is deleted without a comparison with generated_, so by now it must hold 0 or a
  // different handle.
  if (state_.gen.QSMODEL != 0) (void)QSdeleteModel(&state_.gen.QSMODEL);
  state_.gen.QSMODEL = generated_;
}

int SETROWPROPERTIES(ENGINESTATE& state) {
  const ROWORDER rows(state);
  for (int k = 0; k < state.scalar.NROWPROPS; ++k) {
    int given = state.scalar.ROWPROPCODE[k];
    int property = given == 1   ? persa::ROW_CONVEXLE
                   : given == 2 ? persa::ROW_CONVEXGE
                                : persa::ROW_NOPROPERTY;
    int code =
        QSsetConstraintProperty(state.gen.QSMODEL, rows.constraint(state.scalar.ROWPROPROW[k]), property);
    // Only a positive code stops the loop; the rows before it have been handed over already.
    if (code > 0) return code;
  }
  return 0;
}

namespace {
// Names as the library takes them: one text after the other, and where each begins.
class NAMELIST {
public:
  void add(std::string_view name) {
    // Offsets are kept, not pointers, as text_ may move while it grows. After "A B", stored as AB
    // and a zero, the next name starts at 3.
    starts_.push_back(text_.size());
    for (char c : name)
      if (c != ' ') text_ += c;
    text_ += '\0';
  }
  // Call this after the last add: the addresses point into text_ and hold only while it stays
  // unchanged and alive.
  std::vector<char*> addresses() {
    std::vector<char*> list;
    for (std::size_t start : starts_) list.push_back(text_.data() + start);
    list.push_back(nullptr);
    return list;
  }

private:
  std::string text_;
  std::vector<std::size_t> starts_;
};

constexpr int LONGESTNAME = 255; // that the library keeps
} // namespace

FAILURE LOADNAMES(ENGINESTATE& state, int generic) {
  int model = state.gen.QSMODEL;
  LIBDIMENSIONS size;
  if (LIBFAILED(state, "QSgetDimensions", QSGETDIMENSIONS_F(model, size))) return MSG_LIBRARY;
  int columns = size.columns, constraints = size.rows;
  std::string title = GETTITLE(state).substr(0, LONGESTNAME);
  std::replace(title.begin(), title.end(), ' ', '_');

  const int dummy = state.gen.NDUMMY;
  NAMELIST columnnames;
  const COLUMNORDER order(state);
  // The library's count includes the dummy column, which stands last: with 5 columns and one
  // dummy, j runs from 0 to 3 and the dummy is named fifth.
  for (int j = 0; j < columns - dummy; ++j)
    columnnames.add(generic == 1 ? COPYNAMETEXT("C", state.gen.GENCOLWIDTH, j + 1)
                                 : VARNAME(state, order.variable(j), LONGESTNAME));
  if (dummy)
    columnnames.add(generic == 1 ? COPYNAMETEXT("C", state.gen.GENCOLWIDTH, columns) : "<Dummy_Variable>");

  int objective = state.rows.OBJROW;
  std::string name = generic == 1 ? "ROBJ" : "<Dummy_Objective>";
  if (generic != 1 && objective != 0) name = ROWNAME(state, objective, LONGESTNAME);
  name.erase(std::remove(name.begin(), name.end(), ' '), name.end());

  NAMELIST rownames;
  // The dummy constraint stands first, unlike the dummy column, so its name must be added before
  // the others.
  if (dummy) rownames.add(generic == 1 ? COPYNAMETEXT("R", state.gen.GENROWWIDTH, 1) : "<Dummy_Constraint>");
  const ROWORDER rows(state);
  for (int i = rows.begin(); i < constraints; ++i)
    rownames.add(generic == 1 ? COPYNAMETEXT("R", state.gen.GENROWWIDTH, i + 1)
                              : ROWNAME(state, rows.row(i), LONGESTNAME));
  int code = QSloadNameData(model, title.c_str(), name.c_str(), nullptr, nullptr, nullptr,
                            rownames.addresses().data(), columnnames.addresses().data(), nullptr);
  return LIBFAILED(state, "QSloadNameData", code) ? MSG_LIBRARY : 0;
}

FAILURE GETRANGES(ENGINESTATE& state) {
  SOLUTIONSTATE& solution = state.solution;
  auto release = [&] {
    for (BLOCK<double>* block : {&solution.HOBJINC, &solution.HOBJDEC, &solution.HRHSINC, &solution.HRHSDEC})
      RLSBLK(state, *block);
  };
  release();
  if (!SIZEBLK(state, solution.HOBJINC, std::max(1, state.gen.NVARS)) ||
      !SIZEBLK(state, solution.HOBJDEC, std::max(1, state.gen.NVARS)) ||
      !SIZEBLK(state, solution.HRHSINC, state.gen.NROWS + 1) ||
      !SIZEBLK(state, solution.HRHSDEC, state.gen.NROWS + 1)) {
    release();
    return MSG_NOMEMORY;
  }
  auto objectiveup = reals(state, solution.HOBJINC), objectivedown = reals(state, solution.HOBJDEC);
  auto sideup = reals(state, solution.HRHSINC), sidedown = reals(state, solution.HRHSDEC);
  for (auto& list : {objectiveup, objectivedown, sideup, sidedown}) std::fill(list.begin(), list.end(), 0);

  int model = state.gen.QSMODEL;
  LIBSURE("QSsetCallback", QSsetCallback(model, INTERRUPTCALLBACK, &state));
  bool failed = false;
  int available = 1;
  // Constraint ranges enter from element 2 on; element 1 keeps the 0 filled in above.
  if (state.gen.NNLVARS == 0) {
    failed =
        LIBFAILED(state, "QSgetObjectiveRanges",
                  QSgetObjectiveRanges(model, &objectiveup[1], &objectivedown[1])) ||
        LIBFAILED(state, "QSgetConstraintRanges", QSgetConstraintRanges(model, &sideup[2], &sidedown[2]));
  } else if (state.gen.NQNZ == 0) {
    failed = LIBFAILED(state, "QSgetNLPRanges",
                       QSgetNLPRanges(model, &available, &sideup[2], &sidedown[2], &objectiveup[1],
                                      &objectivedown[1], nullptr, nullptr));
  }
  // Reached after a failure too, so that the library doesn't keep the callback and the address of
  // `state`.
  LIBSURE("QSsetCallback", QSsetCallback(model, nullptr, nullptr));
  // When the library reports no ranges as available, the blocks are released but the answer is
  // still 0: a caller must look at the blocks as well as the message.
  if (failed || !available) release();
  return failed ? MSG_LIBRARY : 0;
}
