/*
 * Solves small models and asks GETPERM for orders of their rows and columns that bring out blocks
 * or a triangle. Rows and columns are numbered from 0 as the solver has them, so fixed variables
 * and their rows do not count. The same MATRIXORDER is filled again by later calls.
 */
#include "engine/generator/matrix_order.h"

#include "tests/support/solving_engine.h"

using INTS = std::vector<int>;

TEST(MatrixOrder, PutsWhatBelongsTogetherSideBySide) {
  SolvingEngine engine;
  ENGINESTATE& state = engine.state;
  // FIXED and the row that fixes it do not reach the solver. LINK joins two pairs of rows.
  engine.solve("MAX = A + B + C + D + FIXED;\nFIXED = 3;\n[EAST1] A + B <= 4;\n[WEST1] C + D <= 5;\n"
               "[LINK] A + B + C + D <= 8;\n[EAST2] A - B <= 1;\n[WEST2] C - D <= 1;\n"
               "@BLOCKROW( 1, EAST1); @BLOCKROW( 1, EAST2); @BLOCKROW( 2, WEST1); @BLOCKROW( 2, WEST2);\n");
  MATRIXORDER order;
  for (int kind : {ORDER_BLOCKS, ORDER_DECLAREDBLOCKS}) {
    ASSERT_EQ(GETPERM(state, kind, 2, order), 0);
    EXPECT_EQ(order.blocks, 2);
    EXPECT_EQ(order.rows, (INTS{0, 3, 1, 4, 2}));
    // This is the inverse of the list above: row 3 stands in second place, so entry 3 is 1. LINK,
    // row 2, goes last because it belongs to both blocks.
    EXPECT_EQ(order.rowPlace, (INTS{0, 2, 4, 1, 3}));
    EXPECT_EQ(order.columns, (INTS{0, 1, 2, 3}));
  }
  // Neither do all rows have an index, nor do enough columns stand in few rows.
  EXPECT_EQ(GETPERM(state, ORDER_NAMEDBLOCKS, 2, order), MSG_NOBLOCKS);

  engine.solve(
      "SETS: SITE/ EAST, WEST/: X, Y; ENDSETS\nMAX = @SUM( SITE: X + Y);\n"
      "@FOR( SITE( I): [CAP] X( I) + Y( I) <= 5);\n@FOR( SITE( I): [MIX] X( I) - 2 * Y( I) <= 1);\n");
  ASSERT_EQ(GETPERM(state, ORDER_NAMEDBLOCKS, 0, order), 0);
  EXPECT_EQ(order.rows, (INTS{0, 2, 1, 3}));

  engine.solve("MIN = A + B + C;\nA + B + C >= 6;\nA >= 1;\nB + A >= 3;\n");
  ASSERT_EQ(GETPERM(state, ORDER_TRIANGULAR, 0, order), 0);
  // The row with A alone comes first, then the one that adds B, then the one that adds C.
  EXPECT_EQ(order.rows, (INTS{1, 2, 0}));
  EXPECT_EQ(order.columnplace, (INTS{0, 1, 2}));
}

TEST(MatrixOrder, LeavesThePlaceholdersOut) {
  SolvingEngine engine;
  engine.solve("MIN = ( A - 2) ^ 2 + B ^ 2;\n");
  MATRIXORDER order;
  ASSERT_EQ(GETPERM(engine.state, ORDER_TRIANGULAR, 0, order), 0);
  EXPECT_EQ(order.rows, INTS());
  EXPECT_EQ(order.columns.size(), 2u);
}
