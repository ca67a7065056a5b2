/*
 * Checks how the matrix of a model is taken apart into blocks and brought into triangular order.
 * Only the places of the nonzeros matter, so withPattern builds the models from lists of columns.
 * QSgetBlockStructure reports a single block until a structure has been computed by
 * QSdisplayBlockStructure or given by QSloadBlockStructure. Block 0 collects the rows and columns
 * that link the others.
 */
#include "tests/persa/small_model.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace persa;

namespace {

using INTS = std::vector<int>;

// A model whose rows use the given columns.
SMALLMODEL withPattern(int columns, const std::vector<INTS>& rows) {
  // The numbers only make the model complete: columns from 0 to 9, no objective, and rows that sum
  // to at most 1.
  SMALLMODEL model{
      1, std::string(columns, 'C'), std::vector<double>(columns, 0), std::vector<double>(columns, 9), 0, {}};
  for (const INTS& row : rows) {
    FORMULA sum = -1;
    for (int j : row) sum = sum + column(j);
    model.rows.push_back({'L', sum});
  }
  return model;
}

} // namespace

TEST(Structure, BlocksAreWhatIsLeftWithoutTheDensestRows) {
  // Columns 0 3 4 and 1 2 5 hang together; row 2 links them.
  const std::vector<INTS> rows = {{0, 3}, {2, 5}, {0, 1, 2, 3, 4, 5}, {3, 4}, {1, 2}, {0, 4}};
  LOADED model;
  ASSERT_EQ(model.load(withPattern(6, rows)), 0);
  int blocks;
  INTS rowBlock(6), columnBlock(6), columnOrder(6), rowOrder(6), columnPlace(6), rowPlace(6);
  ASSERT_EQ(QSgetBlockStructure(model, &blocks, nullptr, nullptr, nullptr), 0);
  EXPECT_EQ(blocks, 1);
  ASSERT_EQ(QSdisplayBlockStructure(model, 2, columnOrder.data(), rowOrder.data(), columnPlace.data(),
                                    rowPlace.data()),
            0);
  ASSERT_EQ(QSgetBlockStructure(model, &blocks, rowBlock.data(), columnBlock.data(), nullptr), 0);
  // The count includes block 0, so two parts and the linking row make 3.
  EXPECT_EQ(blocks, 3);
  EXPECT_EQ(rowBlock, (INTS{1, 2, 0, 1, 2, 1}));
  EXPECT_EQ(columnBlock, (INTS{1, 2, 2, 1, 1, 2}));
  // Rows come block by block with the linking row last. rowOrder lists row numbers by place, while
  // columnPlace gives the place of a column: column 1 comes fourth, at 3.
  EXPECT_EQ(rowOrder, (INTS{0, 3, 5, 1, 4, 2}));
  EXPECT_EQ(columnPlace, (INTS{0, 3, 4, 1, 2, 5}));

  // Only the blocks of the rows are given. A column takes the block of its rows if they agree
  // apart from block 0, as column 1 does with rows 2 and 4; column 0 meets blocks 1 and 2 and so
  // links them.
  const INTS given = {1, 1, 0, 2, 2, 2}, unknown(6);
  ASSERT_EQ(QSloadBlockStructure(model, 3, given.data(), unknown.data(), 0), 0);
  ASSERT_EQ(QSgetBlockStructure(model, nullptr, nullptr, columnBlock.data(), nullptr), 0);
  EXPECT_EQ(columnBlock, (INTS{0, 2, 0, 0, 2, 1}));

  // The same parts, linked by the shortest row.
  ASSERT_EQ(model.load(withPattern(6, {{0, 3, 4}, {2, 5, 1}, {0, 1}, {3, 4, 0}, {1, 2, 5}, {3}})), 0);
  // Row 2 joins column 0 of one part to column 1 of the other. Four rows are longer, so length
  // alone would not pick it out.
  ASSERT_EQ(QSdisplayBlockStructure(model, 2, nullptr, nullptr, nullptr, nullptr), 0);
  ASSERT_EQ(QSgetBlockStructure(model, &blocks, rowBlock.data(), columnBlock.data(), nullptr), 0);
  EXPECT_EQ(rowBlock, (INTS{1, 2, 0, 1, 2, 1}));
  EXPECT_EQ(columnBlock, (INTS{1, 2, 2, 1, 1, 2}));

  ASSERT_EQ(model.load(withPattern(3, {{0, 1}, {1, 2}, {0, 2}})), 0);
  // Whichever row is taken out, the other two still share a column.
  EXPECT_EQ(QSdisplayBlockStructure(model, 2, nullptr, nullptr, nullptr, nullptr), ERR_NOBLOCKS);
}

TEST(Structure, BlocksByTheFirstIndexOfTheRowNames) {
  LOADED model;
  ASSERT_EQ(model.load(withPattern(3, {{0}, {1}, {0, 1, 2}, {2, 1}})), 0);
  // EAST and WEST become blocks 1 and 2 in the order they first appear, the name without an index
  // goes to block 0, and the blank before an index does not count.
  const char* names[] = {"USE( EAST, 1)", "USE( WEST, 1)", "TOTAL", "LIMIT(WEST)"};
  ASSERT_EQ(QSloadNameData(model, nullptr, nullptr, nullptr, nullptr, nullptr, const_cast<char**>(names),
                           nullptr, nullptr),
            0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_BLOCKMETHOD, 4), 0);
  ASSERT_EQ(QSdisplayBlockStructure(model, 0, nullptr, nullptr, nullptr, nullptr), 0);
  INTS rowBlock(4);
  ASSERT_EQ(QSgetBlockStructure(model, nullptr, rowBlock.data(), nullptr, nullptr), 0);
  EXPECT_EQ(rowBlock, (INTS{1, 2, 0, 2}));
}

TEST(Structure, ATriangularMatrixIsFoundWhateverItsOrder) {
  // Row i of a triangular matrix uses column i and two before it; both are shuffled.
  constexpr int SIZE = 40;
  // 17 and 40 have no common factor, so this maps 0 to 39 onto themselves without repeats.
  auto shuffled = [](int i) { return i * 17 % SIZE; };
  std::vector<INTS> rows(SIZE);
  // The + 3 shuffles columns differently from rows: for i = 6, row 22 gets columns 33, 22 and 5. A
  // small i repeats a column, as 1 / 2 and 1 / 3 are both 0, and the search keeps it from entering
  // twice.
  for (int i = 0; i < SIZE; ++i)
    for (int j : {i, i / 2, i / 3})
      if (INTS& row = rows[shuffled(i)]; std::find(row.begin(), row.end(), shuffled(j + 3)) == row.end())
        row.push_back(shuffled(j + 3));
  LOADED model;
  ASSERT_EQ(model.load(withPattern(SIZE, rows)), 0);
  INTS columnPlace(SIZE), rowPlace(SIZE);
  ASSERT_EQ(QSfindLtf(model, nullptr, nullptr, columnPlace.data(), rowPlace.data()), 0);
  // Triangular means that no row uses a column placed behind the row itself.
  for (int i = 0; i < SIZE; ++i)
    for (int j : rows[i]) EXPECT_LE(columnPlace[j], rowPlace[i]);
}
