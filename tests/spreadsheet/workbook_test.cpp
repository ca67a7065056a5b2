/*
 * Drives WORKBOOK with copied sample files and with small archives packed here, then checks the
 * outcome both through the class and in the raw parts of the file. A test usually opens a book,
 * turns a name or address into a range with find, reads or writes that range, and saves. To see
 * what reached the disk it opens the file again or unpacks it. Values that may depend on a written
 * cell must become unreadable until a spreadsheet program has calculated them anew. Later tests
 * cover refused saves, oversized or deeply nested input and writers at the same time.
 */
#include "platform/spreadsheet/workbook.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <map>
#include <random>
#include <sstream>
#include <thread>

namespace {

namespace fs = std::filesystem;

// A folder of its own for each test.
class Workbooks : public testing::Test {
protected:
  Workbooks() { fs::create_directories(folder); }
  ~Workbooks() override { fs::remove_all(folder); }

  // Tests work on a copy, so the stored sample stays as it is, and a second call in one test
  // starts afresh.
  std::string sample(const std::string& name) {
    fs::copy_file(SAMPLES + name, folder / name, fs::copy_options::overwrite_existing);
    return folder / name;
  }

  // Keeps the first half of a file unchanged, as large sheets do that stand in front of the written one.
  static std::string picture() {
    // The default seed gives the same bytes in each run. Such noise hardly compresses, so the part
    // keeps about its 10000 bytes inside the archive.
    std::minstd_rand random;
    std::string bytes(10000, ' ');
    for (char& byte : bytes) byte = char(random() >> 8);
    return bytes;
  }

  // A workbook of one sheet with so much inside its <sheetData>, and of another, empty one.
  std::string made(const std::string& cells, const std::string& names = "", const std::string& texts = "",
                   const std::string& mention = "") {
    // The quote that opens the second text is closed by whatever is appended to it, as in
    // /worksheet", so it can't be used alone.
    const std::string path = folder / "made.xlsx",
                      office = "\"http://schemas.openxmlformats.org/officeDocument/2006/relationships";
    // The map sorts by name, which puts the thumbnail ahead of the parts under xl. Targets are
    // given both relative to xl, as sheet.xml, and from the root, as /xl/other.xml. The table
    // Stock has its header in row 8 and its data in G9:H10, so H9 is the first cell of its second
    // column.
    const std::map<std::string, std::string> parts = {
        {"[Content_Types].xml",
         "<Types><Override PartName='/xl/calcChain.xml'>" + mention + "</Override></Types>"},
        {"_rels/.rels", "<Relationships><Relationship Id='a' Type=" + office +
                            "/officeDocument\" Target='/xl/workbook.xml'/></Relationships>"},
        {"docProps/thumbnail.jpeg", picture()},
        {"xl/_rels/workbook.xml.rels",
         "<Relationships><Relationship Id='r1' Type=" + office +
             "/worksheet\" Target='sheet.xml'/><Relationship Id='r2' Type=" + office +
             "/worksheet\" Target='/xl/other.xml'/><Relationship Id='r3' Type=" + office +
             "/sharedStrings\" Target='texts.xml'/><Relationship Id='r4' Type=" + office +
             "/calcChain\" Target='calcChain.xml'/></Relationships>"},
        {"xl/_rels/sheet.xml.rels", "<Relationships><Relationship Id='t' Type=" + office +
                                        "/table\" Target='table.xml'/></Relationships>"},
        {"xl/table.xml", "<table displayName='Stock' ref='G8:H10'><tableColumns><tableColumn name='Price'/>"
                         "<tableColumn name='Left [kg]'/></tableColumns></table>"},
        {"xl/workbook.xml", "<x:workbook xmlns:x='x' xmlns:r='r'><x:sheets><x:sheet name='S' "
                            "r:id='r1'/><x:sheet name='Other' r:id='r2'/></x:sheets><x:definedNames>" +
                                names + "</x:definedNames></x:workbook>"},
        {"xl/sheet.xml", "<x:worksheet xmlns:x='x'><x:sheetData>" + cells + "</x:sheetData></x:worksheet>"},
        {"xl/other.xml", "<worksheet><sheetData/></worksheet>"},
        {"xl/texts.xml", "<sst>" + texts + "</sst>"},
        {"xl/calcChain.xml", "<calcChain/>"}};
    // ZIP_CREATE would also open an archive left by an earlier call, and adding a part whose name
    // is already there fails without the overwrite flag.
    fs::remove(path);
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const auto& [name, text] : parts)
      zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), 0);
    // libzip reads the buffers only now and does not own them, so the map of parts must live until
    // this call is done.
    EXPECT_EQ(zip_close(zip), 0);
    return path;
  }

  // The process id keeps test programs that run side by side apart. Tests within one process share
  // this path one after the other, which is why the destructor removes it.
  const fs::path folder = fs::path(testing::TempDir()) / ("talmo_workbook_" + std::to_string(getpid()));
};

std::string bytes(const std::string& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

// Unpacks the whole archive into memory by part name, so that two states of a file can be compared
// part by part, whatever their order or compression.
std::map<std::string, std::string> partsOf(const std::string& path) {
  std::map<std::string, std::string> parts;
  zip_t* zip = zip_open(path.c_str(), ZIP_RDONLY, nullptr);
  for (int i = 0; i < zip_get_num_entries(zip, 0); ++i) {
    zip_stat_t about;
    zip_stat_index(zip, i, 0, &about);
    std::string text(about.size, ' ');
    zip_file_t* file = zip_fopen_index(zip, i, 0);
    zip_fread(file, text.data(), text.size());
    zip_fclose(file);
    parts[about.name] = text;
  }
  // Closes the archive without writing anything back.
  zip_discard(zip);
  return parts;
}

// Puts a bar after each cell, so that the number of cells shows too. The number 5 gives 5|, the
// text 5 gives '5'|, and any other kind gives -|.
std::string shown(const std::vector<CELL>& cells) {
  std::ostringstream text;
  for (const CELL& cell : cells)
    if (cell.kind == CELL::NUMBER)
      text << cell.number << "|";
    else
      text << (cell.kind == CELL::TEXT ? "'" + cell.text + "'|" : "-|");
  return text.str();
}

// What a range holds; "?" when it cannot be read.
std::string readAt(WORKBOOK& book, const std::string& name) {
  // A name that leads to no single range is told apart from a range whose cells can't be read: the
  // first gives "no range", the second "?".
  CELLRANGE range;
  std::vector<CELL> cells;
  if (book.find(name, range) != WORKBOOK::FOUND) return "no range";
  return book.read(range, cells) ? shown(cells) : "?";
}

// False means either that the name was not found or that the write was refused. Nothing is saved
// here; a test that looks at the file calls save itself.
bool writeAt(WORKBOOK& book, const std::string& name, const std::vector<CELL>& cells) {
  CELLRANGE range;
  return book.find(name, range) == WORKBOOK::FOUND && book.write({{name, range, cells}});
}

TEST_F(Workbooks, FindRangesByNameAndByAddress) {
  for (const char* program : {"libreoffice.xlsx", "openpyxl.xlsx"}) {
    WORKBOOK book;
    ASSERT_TRUE(book.open(sample(program)));
    EXPECT_EQ(readAt(book, "Prod"), "'ROPE'|'ANVIL'|'HOOK'|");
    for (const char* address : {"'my plan'!$A$2:B3", "My plan!A2:B3"})
      EXPECT_EQ(readAt(book, address), "'ROPE'|5|'ANVIL'|3|") << address;
    EXPECT_EQ(readAt(book, "'Bob''s & co'!A:A"),
              program[0] == 'l' ? "'  blanks  '|-|-|-|-|" : "'  blanks  '|-|-|-|-|");
    CELLRANGE range;
    EXPECT_EQ(book.find("TWICE", range), WORKBOOK::FOUND);
    EXPECT_EQ(book.address(range), "'Bob''s & co'!B2");
    EXPECT_EQ(book.find("TWO", range), WORKBOOK::SCATTERED);
    // A1 names no sheet, None is no sheet of the book, and 'My plan'!A is half a column range.
    // XFE1 lies one column beyond XFD, the last one a sheet can have.
    for (const char* name : {"RATE", "MOVING", "NONE", "A1", "None!A1", "'My plan'!A", "'My plan'!XFE1"})
      EXPECT_EQ(book.find(name, range), WORKBOOK::UNKNOWN) << name;
  }
  WORKBOOK book;
  // Names that sheets have for themselves.
  ASSERT_TRUE(book.open(made("", "<x:definedName name='COST' localSheetId='0'>S!$A$1</x:definedName>"
                                 "<x:definedName name='COST' localSheetId='1'>Other!$A$1</x:definedName>"
                                 "<x:definedName name='ONLY' localSheetId='1'>Other!$A$2</x:definedName>")));
  CELLRANGE range;
  // Two sheets define COST, so the bare name is ambiguous and needs its sheet in front. ONLY
  // belongs to a single sheet and is found without it.
  EXPECT_EQ(book.find("COST", range), WORKBOOK::UNKNOWN);
  EXPECT_EQ(book.find("S!COST", range), WORKBOOK::FOUND);
  EXPECT_EQ(book.find("ONLY", range), WORKBOOK::FOUND);
  EXPECT_FALSE(book.open(folder / "none.xlsx"));
  EXPECT_FALSE(book.open(folder));
  std::ofstream(folder / "text.xlsx") << "no workbook";
  EXPECT_FALSE(book.open(folder / "text.xlsx"));
}

TEST_F(Workbooks, ReadCellsInEveryForm) {
  // A cell without an address follows the one before it: the first is A1, the next says C1, and
  // the rest become D1, E1 and F1. B1 is absent and has to read as empty.
  const std::string row =
      "<x:row><x:c><x:v>1.5</x:v></x:c><x:c r='C1' t='s'><x:v>0</x:v></x:c>"
      "<x:c t='inlineStr'><x:is><x:r><x:t>in</x:t></x:r><x:r><x:t xml:space='preserve'> "
      "pieces</x:t></x:r></x:is></x:c>"
      "<x:c t='b'><x:v>1</x:v></x:c><x:c t='str'><x:f>\"\"</x:f><x:v></x:v></x:c></x:row>";
  WORKBOOK book;
  // The shared text keeps its outer blanks, and its phonetic part, the "no" in rPh, must not be
  // read as content.
  ASSERT_TRUE(book.open(
      made(row + "<x:row r='4'><x:c><x:f>1/0</x:f><x:v>#DIV/0!</x:v></x:c><x:c><x:f>1+1</x:f></x:c></x:row>",
           "", "<si><t> a &lt; b </t><phoneticPr/><rPh><t>no</t></rPh></si>")));
  EXPECT_EQ(readAt(book, "S!A1:F1"), "1.5|-|' a < b '|'in pieces'|1|''|");
  EXPECT_EQ(readAt(book, "S!C2:C9"), "-|-|-|"); // up to the last row in use
  // A4 holds an error and B4 a formula without a stored result. Neither has a value to hand out,
  // and taking them for empty cells would hide that.
  EXPECT_EQ(readAt(book, "S!A4"), "?");
  EXPECT_EQ(readAt(book, "S!B4"), "?");
}

TEST_F(Workbooks, ChangeNothingButWrittenCellsAndWhatDependsOnThem) {
  const std::string path = sample("libreoffice.xlsx");
  const auto before = partsOf(path);
  // The book is opened through a link. Saving must change the file behind it, leave the link a
  // link and keep the mode 0640 set below.
  fs::create_symlink("libreoffice.xlsx", folder / "link.xlsx");
  chmod(path.c_str(), 0640);
  WORKBOOK book;
  ASSERT_TRUE(book.open(folder / "link.xlsx"));
  // The three values cover a number, an emptied cell and a text with difficult characters. In the
  // file the control character becomes _x0001_, the byte FC becomes the UTF-8 form of U+00FC, and
  // the outer blanks need xml:space to survive.
  ASSERT_TRUE(writeAt(book, "VOLUME", {60.0, CELL(), std::string(" a<b\x01\xFC ")}));
  // The stored results of these formulas come from the old cells, so they must not be handed out
  // any more.
  EXPECT_EQ(readAt(book, "TOTAL"), "?");
  EXPECT_EQ(readAt(book, "TWICE"), "?");
  EXPECT_EQ(readAt(book, "'Bob''s & co'!B5"), "2|"); // depends on nothing
  ASSERT_TRUE(book.save());

  auto after = partsOf(path);
  for (const auto& [name, text] : before)
    if (name.find("sheets/sheet") == name.npos && name != "xl/workbook.xml") {
      EXPECT_EQ(after[name], text) << name;
    }
  EXPECT_EQ(after.size(), before.size());
  const std::string& sheet = after["xl/worksheets/sheet1.xml"];
  // The emptied C3 keeps its style, the unwritten B4 stays as it was, and D4 keeps its formula but
  // loses its outdated result.
  for (const char* cell :
       {"<c r=\"C2\" s=\"2\"><v>60</v></c>", "<c r=\"C3\" s=\"2\"/>",
        "<t xml:space=\"preserve\"> a&lt;b_x0001_\u00FC </t>", "<c r=\"B4\" s=\"0\" t=\"n\"><v>4</v></c>",
        "<c r=\"D4\" s=\"0\"><f aca=\"false\">B4*C4</f></c>"})
    EXPECT_NE(sheet.find(cell), sheet.npos) << cell << "\n" << sheet;
  // This makes a spreadsheet program calculate the dropped results when it loads the file.
  EXPECT_NE(after["xl/workbook.xml"].find("fullCalcOnLoad=\"1\""), std::string::npos);
  EXPECT_TRUE(fs::is_symlink(folder / "link.xlsx"));

  // Who writes the same again leaves the file as it is.
  const std::string saved = bytes(path);
  ASSERT_TRUE(book.open(path));
  // There are fewer values than cells here. The third cell keeps its text, or the bytes compared
  // below would differ.
  ASSERT_TRUE(writeAt(book, "VOLUME", {60.0, CELL()}));
  ASSERT_TRUE(book.save());
  EXPECT_EQ(bytes(path), saved);
  EXPECT_EQ(int(fs::status(path).permissions()), 0640);
}

TEST_F(Workbooks, FindTheFormulasThatDependOnACell) {
  const struct {
    // The sum range of SUMIF takes its size from the first argument: with B4:B9, H4 stands for
    // H4:H9 and reaches the written H9, while with B4:B8 it ends at H8.
    const char* formula;
    // True also where the reference can't be resolved, as with UNHEARD or Stock[Colour]: a
    // doubtful result counts as outdated.
    bool depends;
  } CASES[] = {
      {"A1*2", true},
      {"B1+$A$2", false},
      {"F2", true},
      {"F3+A10", false},
      {"SUM($A:$A)", true},
      {"SUM(3:3)", false},
      {"SUM(Other!A1:B9)", false},
      {"Stock[[#This Row],[Left '[kg']]]", true}, // H9
      {"LOG10(B1)", false},
      {"INDIRECT(\"A\"&amp;1)", true},
      {"\"A1\"&amp;B1", false},
      {"[1]S!A1+'[2]S'!A1", false},
      {"FIXED+1", true},
      {"ELSEWHERE", false},
      {"ABOVE", true},
      {"UNHEARD", true},
      {"IF(TRUE,1E5,#REF!)", false},
      {"SUM(B1:INDEX(A:A,1))", true},
      {"Table[Price]", true},
      {"F21", false},
      {"F23", true},
      {"F24", true},
      {"A1", true},
      {"SUMIF(B4:B9,\"&gt;0\",H4)", true}, // as many rows as the first argument has
      {"SUMIF(B4:B8,H1,H4)+G9", false},
      {"1+averageif(B4:C9,(0),G4)", true},
      {"'S'!A1", true},
      {"Stock[@[Left '[kg']]]+Stock[Price]+ROWS(Stock[#Headers])", false},
      {"SUM(stock[[#Data],[price]:[Left '[kg']]])", true},
      {"SUM(Stock)", true},
      {"LEFTOVER", true},
      {"Stock[Colour]", true},
      {"_xlfn.LET(_xlpm.x,B1,_xlpm.x*2)", false},
      {"SUM(B1:INDEX(B:B,3))+SUM(INDEX(B:B,1):C5)", false},
      {"SUM(G9:INDEX(I1:I9,9))", true},
  };
  std::string cells = "<x:row r='1'><x:c><x:v>1</x:v></x:c></x:row>";
  // The first case stands in F2 and each further one a row below, and some cases rely on their
  // row. The one in F9 means H9 by "This Row", F21 refers to itself, and F22 reaches A1 through
  // F23 and F24. A case added further up would shift them all.
  int row = 2;
  for (const auto& [formula, depends] : CASES)
    cells += "<x:row r='" + std::to_string(row) + "'><x:c r='F" + std::to_string(row) + "'><x:f>" + formula +
             "</x:f><x:v>7</x:v></x:c></x:row>",
        ++row;
  // One formula for three cells, each relative to its own place: B1, A1 and an error.
  cells += "<x:row r='50'><x:c r='C50'><x:f t='shared' si='0' "
           "ref='C50:C51'>B1</x:f><x:v>7</x:v></x:c></x:row><x:row r='51'><x:c r='B51'><x:f t='shared' "
           "si='0'/><x:v>7</x:v></x:c></x:row>";
  // A61 has no formula of its own, but its value comes from the array formula in A60 and so
  // becomes outdated with it.
  cells += "<x:row r='60'><x:c r='A60'><x:f t='array' ref='A60:A61'>A1:A2</x:f><x:v>7</x:v></x:c></x:row>"
           "<x:row r='61'><x:c r='A61'><x:v>7</x:v></x:c></x:row>";
  WORKBOOK book;
  ASSERT_TRUE(book.open(made(cells, "<x:definedName name='Fixed'>S!$A$1</x:definedName><x:definedName "
                                    "name='ELSEWHERE'>Other!$A$1</x:definedName>"
                                    "<x:definedName name='LEFTOVER'>Stock[Left '[kg']]</x:definedName>"
                                    "<x:definedName name='ABOVE'>S!A1048576</x:definedName>")));
  // Every case is judged against these two written cells. H9 did not exist before and is made by
  // the write.
  ASSERT_TRUE(writeAt(book, "S!A1", {5.0}) && writeAt(book, "S!H9", {5.0}));
  row = 2;
  for (const auto& [formula, depends] : CASES)
    EXPECT_EQ(readAt(book, "S!F" + std::to_string(row++)), depends ? "?" : "7|") << formula;
  EXPECT_EQ(readAt(book, "LEFTOVER"), "5|-|");
  EXPECT_EQ(readAt(book, "S!C50"), "7|");
  EXPECT_EQ(readAt(book, "S!A61"), "?");
  ASSERT_TRUE(book.save() && book.open(folder / "made.xlsx"));
  // The book has been opened anew and knows nothing of the earlier write, so the outdated value
  // must be gone from the file too.
  EXPECT_EQ(readAt(book, "S!A61"), "?");
}

TEST_F(Workbooks, RefuseWhatWouldLoseData) {
  const std::string path = sample("libreoffice.xlsx"), before = bytes(path);
  // Goes the whole way from open to save and is false at the first step that refuses, so the
  // checks below don't depend on which step that is.
  auto writes = [&] {
    WORKBOOK book;
    return book.open(path) && writeAt(book, "VOLUME", {1.0, 2.0, 3.0}) && book.save();
  };
  chmod(path.c_str(), 0444);
  EXPECT_FALSE(writes());
  chmod(path.c_str(), 0644);
  // LibreOffice puts a file of this name beside a document while it has it open.
  std::ofstream(folder / ".~lock.libreoffice.xlsx#") << "open";
  EXPECT_FALSE(writes());
  fs::remove(folder / ".~lock.libreoffice.xlsx#");

  // No more room: as on a full disk, a write fails in the middle.
  rlimit limit, whole;
  getrlimit(RLIMIT_FSIZE, &whole);
  // By default this signal ends the process when a file grows beyond the limit. Ignored, it lets
  // the write itself fail, which is what the test wants to see.
  std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit drops to 4096 bytes. The hard one stays, since without special rights it
  // could not be raised again afterwards.
  limit = {4096, whole.rlim_max};
  setrlimit(RLIMIT_FSIZE, &limit);
  EXPECT_FALSE(writes());
  setrlimit(RLIMIT_FSIZE, &whole);
  EXPECT_EQ(bytes(path), before);
  // Only the sample may be left in the folder: a failed save must clear away any file it made on
  // the way.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1);

  // Somebody else has put a text in its place meanwhile.
  WORKBOOK book;
  ASSERT_TRUE(book.open(path));
  ASSERT_TRUE(writeAt(book, "VOLUME", {1.0, 2.0, 3.0}));
  std::ofstream(path) << "theirs";
  EXPECT_FALSE(book.save());
  EXPECT_EQ(bytes(path), "theirs");

  // Cells that live from a formula in another one.
  const std::string groups =
      "<x:row r='1'><x:c><x:f t='shared' si='0' ref='A1:A2'>D1</x:f></x:c><x:c><x:f t='array' "
      "ref='B1:B2'>D1:D2</x:f></x:c></x:row>"
      "<x:row r='2'><x:c><x:f t='shared' si='0'/></x:c><x:c><x:v>3</x:v></x:c></x:row>";
  ASSERT_TRUE(book.open(made(groups)));
  // B1:B2 is one array formula, so neither cell can be replaced alone, while both together can. A2
  // merely shares the formula of A1 and can be written by itself.
  for (const char* part : {"S!B1", "S!B2"}) EXPECT_FALSE(writeAt(book, part, {1.0})) << part;
  for (const char* group : {"S!A2", "S!A1:A2", "S!B1:B2", "S!A1"})
    EXPECT_TRUE(writeAt(book, group, {1.0, 2.0})) << group;
  ASSERT_TRUE(book.save());
  const auto parts = partsOf(folder / "made.xlsx");
  EXPECT_EQ(parts.count("xl/calcChain.xml"), 0u); // it named the formulas
  // The entry for the calculation chain has to go along with the part it names.
  EXPECT_EQ(parts.at("[Content_Types].xml"), "<Types/>");
}

// A formula that was filled down stands in its first cell only.
TEST_F(Workbooks, LeaveTheOtherCellsTheirFormula) {
  // Moving down a row changes relative rows only: $D$1, the quoted "D1", TAX_D1 and Stock[D1]
  // stay. D1048576 is in the last row of a sheet and wraps round to D1.
  const struct {
    const char *formula, *next; // as it stands in the row below
  } CASES[] = {
      {"D1*2+$D$1+D$1+$D1", "D2*2+$D$1+D$1+$D2"},
      {"SUM(D1:$E$9)+D1048576", "SUM(D2:$E$9)+D1"},
      {"SUM(D:D,2:$3,'A1 ''s'!D1,E1!D1)", "SUM(D:D,3:$3,'A1 ''s'!D2,E1!D2)"},
      {"LOG10(D1)&amp;\"D1\"&amp;TAX_D1&amp;Stock[D1]&amp;1E5&amp;#REF!",
       "LOG10(D2)&amp;\"D1\"&amp;TAX_D1&amp;Stock[D1]&amp;1E5&amp;#REF!"},
      {"SUM(D1:INDEX(D:D,7))", "SUM(D2:INDEX(D:D,7))"},
      {"SUM(E1:E3!D1)", nullptr}, // several sheets
  };
  for (const auto& [formula, next] : CASES) {
    std::string cells = "<x:row r='1'><x:c r='A1'><x:f t='shared' si='0' ref='A1:A4'>" +
                        std::string(formula) + "</x:f><x:v>1</x:v></x:c></x:row>";
    for (const char* row : {"2", "3", "4"})
      cells +=
          "<x:row r='" + std::string(row) + "'><x:c r='A" + row + "'><x:f t='shared' si='0'/></x:c></x:row>";
    WORKBOOK book;
    ASSERT_TRUE(book.open(made(cells)));
    // A1 and A3 get numbers, A2 is left out on purpose, and A4 lies beyond the list. The two cells
    // left need the formula that stood in A1, so A2 takes it over, moved down one row, for A2:A4.
    // Where the formula can't be moved, the write must be refused.
    ASSERT_EQ(writeAt(book, "S!A1:A4", {5.0, CELL::untouched(), 6.0}), next != nullptr) << formula;
    if (!next) continue;
    ASSERT_TRUE(book.save());
    const std::string sheet = partsOf(folder / "made.xlsx")["xl/sheet.xml"];
    EXPECT_NE(sheet.find("ref=\"A2:A4\">" + std::string(next) + "</x:f>"), std::string::npos) << sheet;
  }
}

TEST_F(Workbooks, WriteOverCellsOfAnyDepth) {
  // A million elements, one inside the other: code that called itself once for each level would
  // run out of stack.
  std::string inside;
  for (const char* tag : {"<x:v>", "</x:v>"})
    for (int depth = 0; depth < 1000000; ++depth) inside += tag;
  WORKBOOK book;
  ASSERT_TRUE(book.open(made("<x:row r='1'><x:c r='A1'>" + inside + "</x:c></x:row>")));
  ASSERT_TRUE(writeAt(book, "S!A1", {5.0}) && book.save());
  EXPECT_NE(partsOf(folder / "made.xlsx")["xl/sheet.xml"].find("<x:c r=\"A1\"><x:v>5</x:v></x:c>"),
            std::string::npos);
}

TEST_F(Workbooks, TakeNoMemoryForWhatAFileOnlyClaims) {
  const std::string path = made("<x:row r='1'><x:c r='A1'><x:v>1</x:v></x:c></x:row>");
  std::string text = bytes(path);
  // In the zip format an entry of the central directory has 46 bytes before its name, and the
  // unpacked size stands at byte 24. The directory follows the data, so the last mention of the
  // name is the one in it.
  constexpr size_t HEADERLENGTH = 46, SIZEAT = 24; // of the directory at the end
  // Read with the low byte first, this is 4294967280, close to 4 GB, for a sheet of a few dozen
  // bytes.
  text.replace(text.rfind("xl/sheet.xml") - HEADERLENGTH + SIZEAT, 4, "\xf0\xff\xff\xff");
  std::ofstream(path) << text;
  rusage before, after;
  getrusage(RUSAGE_SELF, &before);
  WORKBOOK book;
  CELLRANGE range;
  EXPECT_TRUE(book.open(path));
  // Opening still succeeds; the wrong size shows when the sheet itself is needed.
  EXPECT_NE(book.find("S!A1", range), WORKBOOK::FOUND);
  // The resident size reported is the peak so far, so memory taken and given back in between is
  // seen as well.
  getrusage(RUSAGE_SELF, &after);
  EXPECT_LT(after.ru_maxrss - before.ru_maxrss, 1000000); // kB, of 4 GB
}

TEST_F(Workbooks, EndWithWhatWasMadeToHarm) {
  std::string names, deep, texts = "<si><t>a</t></si>";
  auto define = [&](const std::string& name, const std::string& meaning) {
    names += "<x:definedName name='" + name + "'>" + meaning + "</x:definedName>";
  };
  // A chain of 40000 names, the last of which leads to a name that isn't defined. Following it by
  // recursion would need as many nested calls.
  for (int i = 0; i < 40000; ++i) define("LINK_" + std::to_string(i), "LINK_" + std::to_string(i + 1));
  // Each name uses the next one twice, so expanding TWICE_0 plainly would visit TWICE_60 2 to the
  // power of 60 times.
  for (int i = 0; i < 60; ++i) {
    const std::string next = "TWICE_" + std::to_string(i + 1);
    define("TWICE_" + std::to_string(i), next + "+" + next);
  }
  define("TWICE_60", "S!$B$1");
  for (const char* tag : {"<a>", "</a>"})
    for (int depth = 0; depth < 1000000; ++depth) deep += tag;
  for (int i = 0; i < 6000000; ++i) texts += "<si/>";
  const char* const cells = "<x:row r='1'><x:c r='A1'><x:f>B1</x:f></x:c></x:row>"
                            "<x:row r='2'><x:c r='A2'><x:f>LINK_0</x:f><x:v>7</x:v></x:c></x:row>"
                            "<x:row r='3'><x:c r='A3'><x:f>TWICE_0</x:f><x:v>7</x:v></x:c></x:row>";
  WORKBOOK book;
  ASSERT_TRUE(book.open(made(cells, names, "", deep)));
  ASSERT_TRUE(writeAt(book, "S!A1", {5.0}));
  EXPECT_EQ(readAt(book, "S!A2:A3"), "?"); // who knows what they depend on
  EXPECT_TRUE(book.save() && book.open(folder / "made.xlsx"));
  EXPECT_EQ(readAt(book, "S!A1"), "5|");

  ASSERT_TRUE(book.open(made("<x:row r='1'><x:c r='A1' t='s'><x:v>0</x:v></x:c></x:row>", "", texts)));
  EXPECT_EQ(readAt(book, "S!A1"), "?"); // more texts than so small a file can honestly have

  // Each of the three array formulas claims 16384 columns by 3000 rows, about 49 million cells, in
  // a few bytes of text. Noting them cell by cell would take far too much memory.
  std::string arrays;
  for (const char* column : {"A", "B", "C"})
    arrays += "<x:c r='" + std::string(column) + "1'><x:f t='array' ref='A1:XFD3000'>1</x:f></x:c>";
  ASSERT_TRUE(book.open(made("<x:row r='1'>" + arrays + "</x:row>")));
  EXPECT_EQ(readAt(book, "S!A1"), "no range");
}

TEST_F(Workbooks, KeepWhatOthersWriteAtTheSameTime) {
  const std::string path = sample("libreoffice.xlsx");
  std::vector<std::thread> runs;
  const char* const ranges[] = {"VOLUME", "PRICE", "SPARE"};
  for (const char* range : ranges)
    runs.emplace_back([&, range] {
      WORKBOOK book;
      // Each thread opens the file afresh in every round and writes the first cell of its own
      // range. Save has to succeed and must also keep what the others saved since the opening; a
      // plain overwrite would bring back their older values.
      for (int i = 1; i <= 30; ++i)
        EXPECT_TRUE(book.open(path) && writeAt(book, range, {1.0 * i}) && book.save());
    });
  for (std::thread& run : runs) run.join();
  WORKBOOK book;
  ASSERT_TRUE(book.open(path));
  for (const char* range : ranges) EXPECT_TRUE(readAt(book, range).starts_with("30|")) << range;
}

TEST_F(Workbooks, MakeMissingCellsInTheirPlaces) {
  WORKBOOK book;
  const std::string path = made("<x:row r='2' spans='2:2'><x:c r='B2' s='4'><x:v>1</x:v></x:c></x:row><x:row "
                                "r='5' s='9' customFormat='1'/>");
  ASSERT_TRUE(book.open(path));
  // The 13 values fill the range row by row: 1 to 3 go to row 1, 4 to 6 to row 2, and 13 to A5. B5
  // and C5 get none and stay empty.
  ASSERT_TRUE(
      writeAt(book, "S!A1:C5", {1.0, 2.0, 3.0, 4.0, 5.0, 6.0, CELL(), 8.0, CELL(), 10.0, 11.0, 12.0, 13.0}));
  ASSERT_TRUE(book.save());
  ASSERT_TRUE(book.open(path));
  EXPECT_EQ(readAt(book, "S!A1:C5"), "1|2|3|4|5|6|-|8|-|10|11|12|13|-|-|");
  const std::string sheet = partsOf(path)["xl/sheet.xml"];
  // A2 has to stand before B2, and the row loses its spans attribute, since 2:2 no longer covers
  // its cells.
  EXPECT_NE(sheet.find("<x:row r=\"2\"><x:c r=\"A2\"><x:v>4</x:v></x:c><x:c r=\"B2\" "
                       "s=\"4\"><x:v>5</x:v></x:c><x:c r=\"C2\">"),
            sheet.npos)
      << sheet;
  // A new cell takes over the style of its row, here 9.
  EXPECT_NE(sheet.find("<x:c r=\"A5\" s=\"9\">"), sheet.npos) << sheet;
}

} // namespace
