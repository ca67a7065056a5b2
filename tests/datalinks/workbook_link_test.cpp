/*
 * Checks @OLE links between models and ranges of an xlsx workbook. The first two cases run model
 * texts against a sample and look at the sets and values they give or at the number of the
 * message. The last one solves a model, changes the workbook through a second WORKBOOK and then
 * calls the link's write directly, to see whether values still reach the cells beside their names.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/datalinks/link.h"
#include "engine/datalinks/workbook_link.h"
#include "engine/executors/opcodes.h"
#include "platform/spreadsheet/workbook.h"
#include "tests/sets/model.h"

namespace {

// The sample's ranges: PROD has three names, PRICE and VOLUME three numbers, SPARE is an empty cell.
std::string with(const std::string& statements) {
  // Replaces every BOOK by the quoted path of the sample. The path must not contain BOOK itself,
  // or the loop would not end.
  std::string text = statements;
  for (size_t at; (at = text.find("BOOK")) != text.npos;)
    text.replace(at, 4, "'" SAMPLES "libreoffice.xlsx'");
  return text;
}

TEST(WorkbookLinks, FillSetsAndAttributesOfDifferentLengths) {
  // Ranges are handed out to the targets in their order: T takes PROD, X takes PRICE and K takes
  // TOTAL. For L the two ranges are paired position by position, which gives three pairs and not
  // nine.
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
  // Both attributes hold the same numbers, but those from DATA are fixed while those from INIT are
  // only a start.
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
  // The statements are put behind a common SETS section, so S has three members and L none. Each
  // case gives the number of the message that is expected.
  for (const auto& [statements, message] : CASES)
    EXPECT_EQ(Model(with("SETS: S/ 1..3/: X, Y; L( S, S); ENDSETS " + std::string(statements))).message,
              message)
        << statements;
}

// Somebody saves the workbook while the model is solved.
TEST(WorkbookLinks, FollowNamesThatHaveMoved) {
  namespace fs = std::filesystem;
  // The process number keeps test runs at the same time from sharing a file.
  const fs::path path = fs::path(testing::TempDir()) / ("moved" + std::to_string(getpid()) + ".xlsx");
  auto text = [](const char* name) { return CELL(std::string(name)); };
  const struct {
    const char* set;
    std::vector<CELL> names;
    const char* values;
  } CASES[] = {
      {"P/ @OLE( BOOK, 'PROD')/", {text("ANVIL"), text("ROPE"), text("HOOK")}, "2 1 3 "},
      {"Q/ @OLE( BOOK, 'PROD')/; P( Q, Q)/ @OLE( BOOK, 'PROD', 'PROD')/",
       {text("HOOK"), text("ROPE"), text("ANVIL")},
       "3 1 2 "},
      {"Q/ @OLE( BOOK, 'PROD')/; P( Q, Q)/ @OLE( BOOK, 'PROD', 'PROD')/",
       {text("HOOK"), text("ROPE"), text("ROPE")},
       ""},
  };
  // The sample lists ROPE, ANVIL, HOOK, so these get N = 1 2 3. With ANVIL, ROPE, HOOK in the file
  // the column must read 2 1 3, and with HOOK, ROPE, ANVIL it must read 3 1 2. In the last case
  // ROPE stands there twice and ANVIL is gone, so no clear place is left and the write is refused.
  for (const auto& [set, names, values] : CASES) {
    fs::copy_file(SAMPLES "libreoffice.xlsx", path, fs::copy_options::overwrite_existing);
    std::string model = "SETS: " + std::string(set) + ": N; ENDSETS DATA: N = 1 2 3; ENDDATA";
    for (size_t at; (at = model.find("BOOK")) != model.npos;) model.replace(at, 4, "'" + path.string() + "'");
    Model m(model);
    ASSERT_EQ(m.message, 0);

    WORKBOOK other;
    ASSERT_TRUE(other.open(path));
    // The range is empty at first; find fills it in below with the cells that PROD names.
    CELLPATCH patch{"PROD", {}, names};
    ASSERT_EQ(other.find("PROD", patch.range), WORKBOOK::FOUND);
    ASSERT_TRUE(other.write({patch}) && other.save());

    // Built by hand, the call stands for sending the attribute N, the only one and so number 1, to
    // the range VOLUME.
    LINKCALL call;
    call.arguments = {path, "VOLUME"};
    call.objects = {{ITEM_ATTR, 1, {}}};
    call.output = true;
    const DATALINK& link = *FINDLINK(OP_OLE);
    std::vector<LISTTABLE> tables;
    ASSERT_EQ(LINKTABLES(m.state, link, call.objects, tables), LIST_DONE);
    // An empty text of expected values marks the case that must be refused.
    EXPECT_EQ(link.write(m.state, call, tables), *values ? 0 : MSG_FILENOTOPENED) << set;
    // The workbook is closed before the file is opened afresh, so that the check reads what has
    // reached the disk.
    EXPECT_TRUE(CLOSEWORKBOOKS(m.state));

    WORKBOOK now;
    CELLRANGE range;
    std::vector<CELL> cells;
    ASSERT_TRUE(now.open(path) && now.find("VOLUME", range) == WORKBOOK::FOUND && now.read(range, cells));
    std::string written;
    for (const CELL& cell : cells) written += std::to_string(std::lround(cell.number)) + ' ';
    EXPECT_EQ(*values ? written : "", values) << set;
  }
  fs::remove(path);
}

} // namespace
