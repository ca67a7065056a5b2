/*
 * Finds an order of rows and columns that shows the structure of the loaded matrix, triangular or
 * in blocks. GETPERM has findOrder ask the library, and keep cuts the answer down to the lines
 * wanted and adds their places. A search for blocks overwrites the block structure of the model,
 * which OWNBLOCKS saves before and loads again after.
 */
#include "engine/generator/matrix_order.h"

#include "engine/core/numbering.h"
#include "engine/generator/solver_hints.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/scalarisation/solver_model.h"
#include "engine/session/persa_adapters.h"

namespace {

// The order of the library's lines `begin` to `end`, counted from 0, with the places that they get.
void keep(const std::vector<int>& lines, int begin, int end, std::vector<int>& order,
          std::vector<int>& place) {
  order.clear();
  for (int line : lines)
    if (line >= begin && line < end) order.push_back(line - begin);
  place.resize(order.size());
  for (size_t at = 0; at < order.size(); ++at) place[order[at]] = int(at);
}

// The blocks of the model itself come back when those that were looked for have served.
class OWNBLOCKS {
public:
  explicit OWNBLOCKS(const ENGINESTATE& state)
      : model_(state.gen.QSMODEL), rows_(state.gen.NROWS), columns_(state.gen.NVARS + 1) {
    LIBSURE("QSgetBlockStructure",
            QSgetBlockStructure(model_, &count_, rows_.data(), columns_.data(), &type_));
  }
  ~OWNBLOCKS() { (void)QSloadBlockStructure(model_, count_, rows_.data(), columns_.data(), type_); }
  OWNBLOCKS(const OWNBLOCKS&) = delete;

private:
  int model_, count_ = 1, type_ = 0;
  std::vector<int> rows_, columns_;
};

FAILURE prepareBlocks(ENGINESTATE& state, int kind) {
  // The library numbers its ways to find blocks from 1.
  const int method = kind == ORDER_BLOCKS || kind == ORDER_COLUMNBLOCKS ? kind - 1 : kind;
  if (LIBFAILED(state, "QSsetModelIntParameter",
                QSsetModelIntParameter(state.gen.QSMODEL, persa::PAR_BLOCKMETHOD, method)))
    return MSG_LIBRARY;
  if (kind == ORDER_NAMEDBLOCKS) return LOADNAMES(state, 0);
  if (kind == ORDER_DECLAREDBLOCKS) return LOADBLOCKSTRUCTURE(state);
  return 0;
}

FAILURE findOrder(ENGINESTATE& state, int kind, int blocks, MATRIXORDER& order) {
  if (state.gen.NROWS == 0 || state.gen.NVARS == 0) return 0; // everything is fixed
  const int model = state.gen.QSMODEL;
  std::vector<int> columns(state.gen.NVARS), constraints(state.gen.NROWS - 1);
  if (kind == ORDER_TRIANGULAR) {
    const int code = QSfindLtf(model, columns.data(), constraints.data(), nullptr, nullptr);
    if (LIBFAILED(state, "QSfindLTF", code)) return MSG_LIBRARY;
  } else {
    // Must be made before prepareBlocks, which may load other blocks; its destructor restores them
    // on the failing returns, too.
    const OWNBLOCKS own(state);
    if (const FAILURE failure = prepareBlocks(state, kind)) return failure;
    if (QSdisplayBlockStructure(model, blocks, columns.data(), constraints.data(), nullptr, nullptr) != 0 ||
        QSgetBlockStructure(model, &order.blocks, nullptr, nullptr, nullptr) != 0)
      return MSG_NOBLOCKS;
    // The library's count is one higher than the number handed out.
    --order.blocks;
  }
  const GENERATEDSTATE& gen = state.gen;
  const ROWORDER rows(state);
  keep(columns, 0, gen.NVARS - gen.NDUMMY, order.columns, order.columnplace);
  keep(constraints, rows.begin(), rows.end(), order.rows, order.rowPlace);
  return 0;
}

} // namespace

FAILURE GETPERM(ENGINESTATE& state, int kind, int blocks, MATRIXORDER& order) {
  order = {};
  SETPANE0LOCK2(state, "Permuting matrix...");
  // findOrder has several returns; calling it from here lets each of them reach the unlock.
  const FAILURE failure = findOrder(state, kind, blocks, order);
  SETPANE0UNLOCK("");
  return failure;
}
