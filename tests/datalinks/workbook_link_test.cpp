#include <gtest/gtest.h>

#include "tests/sets/model.h"

namespace {

// The sample's ranges: PROD has three names, PRICE and VOLUME three numbers, SPARE is an empty cell.
std::string with(const std::string& statements) {
  std::string text = statements;
  for (size_t at; (at = text.find("BOOK")) != text.npos;)
    text.replace(at, 4, "'" SAMPLES "libreoffice.xlsx'");
  return text;
}

TEST(WorkbookLinks, FillSetsAndAttributesOfDifferentLengths) {
  Model m(with("SETS: P/ @OLE( BOOK, 'PROD')/: X; S: Y, Z; T; D( T, S): V; L( P, P)/ @OLE( BOOK, 'PROD', "
               "'PROD')/: W; ENDSETS "
               "DATA: T, X, K = @OLE( BOOK, 'PROD', 'PRICE', 'TOTAL'); Y = @OLE( BOOK, 'PRICE'); V, W = "
               "@OLE( BOOK, 'SQUARE', 'VOLUME'); ENDDATA "
               "INIT: Z = @OLE( BOOK, 'PRICE'); ENDINIT"));
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.members("T"), "ROPE ANVIL HOOK");
  EXPECT_EQ(m.members("L"), "(ROPE,ROPE) (ANVIL,ANVIL) (HOOK,HOOK)");
  EXPECT_EQ(m.members("S"), "1 2 3"); // from the number of values
  EXPECT_EQ(m.values("Y"), "5 3 4");
  EXPECT_EQ(m.values("V"), "5 0 0 3 0 0 4 0 0"); // row by row
  EXPECT_EQ(m.values("Z"), "5 3 4");
  EXPECT_EQ(m.status("Y"), VS_DATA);
  EXPECT_EQ(m.status("Z"), VS_OPEN);
}

TEST(WorkbookLinks, RefuseWhatDoesNotFit) {
  const struct {
    const char* statements;
    int message;
  } CASES[] = {
      {"DATA: X = @OLE( BOOK); ENDDATA", 53}, // no range bears its name
      {"DATA: X = @OLE( BOOK, 'PRICE', 'PRICE'); ENDDATA", 33},
      {"DATA: X = @OLE( BOOK, ''); ENDDATA", 143},
      {"DATA: X, Y = @OLE( BOOK, 'PRICE'); ENDDATA", 227},
      {"DATA: K = @OLE( BOOK, 'PRICE'); ENDDATA", 163},
      {"DATA: X = @OLE( BOOK, 'PROD'); ENDDATA", 54},
      {"DATA: X = @OLE( , 'PRICE'); ENDDATA", 226},
      {"DATA: X = @OLE(); ENDDATA", 226},
      {"DATA: X, L = @OLE( BOOK, 'SQUARE'); ENDDATA", 33}, // tuples come first
      {"SETS: Q/ @OLE( BOOK, 'RATE')/; ENDSETS", 13},
      {"SETS: Q/ @OLE( BOOK, 'TWO')/; ENDSETS", 27},
      {"SETS: Q( S, S)/ @OLE( BOOK, 'PROD')/; ENDSETS", 163},
      {"SETS: Q( S, S)/ @OLE( BOOK, 'PROD', 'SPARE')/; ENDSETS", 34},
      {"SETS: Q( S, S)/ @OLE( BOOK, 'PROD', 'PROD')/; ENDSETS", 39},
      {"SETS: Q( S, S)/ @OLE( BOOK, 'PROD', 'PROD', 'PROD')/; ENDSETS", 33},
      {"DATA: @OLE( BOOK, 'SQUARE') = X, Y; ENDDATA", 227},
      {"DATA: @OLE( BOOK, 'PRICE', 'PRICE', 'PRICE') = X, Y; ENDDATA", 33},
      {"DATA: @OLE( BOOK) = @WRITE( X( 1)); ENDDATA", 33},
      {"DATA: @OLE( BOOK, '') = @WRITE( X( 1)); ENDDATA", 149},
  };
  for (const auto& [statements, message] : CASES)
    EXPECT_EQ(Model(with("SETS: S/ 1..3/: X, Y; L( S, S); ENDSETS " + std::string(statements))).message,
              message)
        << statements;
}

} // namespace
