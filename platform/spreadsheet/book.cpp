/*
 * Keeps a workbook in memory as a zip archive, unpacks its XML parts when they are needed and
 * writes changes back as one new file. open() comes first: it fills archive_, opens zip_ on it and
 * follows the relations to the workbook and its sheets. Sheets, shared texts and tables are read
 * later, on first use, and each part takes its size from the same room_. save() swaps changed
 * parts inside the archive, closes it and then copies the bytes over the file. From then on zip_
 * is null, so no part can be read any more.
 */
#include "platform/spreadsheet/book.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>

#include "platform/replaced_file.h"

namespace {

constexpr int COMPRESSION = 3;

// The memory that a workbook may take, in bytes and for each byte of its file. Sheets of a million rows take
// two hundred for each; a file that was made to harm can ask for a hundred thousand.
constexpr size_t LEASTROOM = 1 << 28, MOSTROOM = 1000;

// Where a relation of a part leads to.
std::string partOf(const std::string& from, const char* target) {
  if (target[0] == '/') return target + 1;
  // Relative targets count from the folder of the part that names them: ../tables/table1.xml in
  // xl/worksheets/sheet1.xml becomes xl/tables/table1.xml.
  return (std::filesystem::path(from).parent_path() / target).lexically_normal().string();
}

// The relations of xl/workbook.xml are in xl/_rels/workbook.xml.rels.
std::string relationsOf(const std::string& part) {
  const std::filesystem::path path(part);
  return (path.parent_path() / "_rels" / (path.filename().string() + ".rels")).string();
}

// Without a separator rfind() gives npos, and npos + 1 is 0, so the whole text comes back. The
// view must not outlive the text.
std::string_view lastWord(const char* text, char separator) {
  const std::string_view whole = text;
  return whole.substr(whole.rfind(separator) + 1);
}

} // namespace

BOOK::~BOOK() {
  if (zip_) zip_discard(zip_);
  zip_source_free(archive_);
}

bool BOOK::open(const std::string& file) {
  char* resolved = realpath(file.c_str(), nullptr);
  if (!resolved) return false;
  path = resolved;
  std::free(resolved);
  if (stat(path.c_str(), &opened_) != 0 || !S_ISREG(opened_.st_mode)) return false;
  if (!readFile()) return false;
  zip_ = zip_open_from_source(archive_, 0, nullptr);
  if (!zip_) return false;
  zip_source_keep(archive_); // it has the new file when the archive is closed
  return readParts();
}

// The archive owns what was read: its beginning becomes a part of the new file, which frees it. Others may
// replace the file at any time, so its figures are taken from the one that is read.
bool BOOK::readFile() {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
  if (!file || fstat(fileno(file.get()), &opened_) != 0) return false;
  const size_t size = opened_.st_size;
  // A file of 1,000,000 bytes gets 268,435,456 + 1,000,000,000 bytes, for all its parts together.
  room_ = LEASTROOM + size * MOSTROOM;
  char* bytes = static_cast<char*>(std::malloc(size + 1));
  if (bytes && size > 0 && std::fread(bytes, 1, size, file.get()) == size)
    archive_ = zip_source_buffer_create(bytes, size, 1, nullptr);
  // Once archive_ exists it frees the bytes itself. After an empty file or a short read it is
  // still null, and they are freed here.
  if (!archive_) std::free(bytes);
  return archive_;
}

// Another file moved to this path shows by its inode, a change in place by its size or time.
// Rights are not compared.
bool BOOK::isCurrent() const {
  struct stat now;
  return stat(path.c_str(), &now) == 0 && now.st_ino == opened_.st_ino && now.st_size == opened_.st_size &&
         now.st_mtim.tv_sec == opened_.st_mtim.tv_sec && now.st_mtim.tv_nsec == opened_.st_mtim.tv_nsec;
}

// access() lets the administrator write even a file of mode 0444, so the write bits count too:
// 0444 has none, and the file is protected.
bool BOOK::isProtected() const {
  return access(path.c_str(), W_OK) != 0 || !(opened_.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH));
}

// Finds the part in any letter case. After false the text may be old or half read, and must not be
// used.
bool BOOK::content(const std::string& part, std::string& text) {
  zip_stat_t about;
  if (part.empty() || zip_stat(zip_, part.c_str(), ZIP_FL_NOCASE, &about) != 0 ||
      !(about.valid & ZIP_STAT_SIZE) || about.size > room_)
    return false;
  // Taken off before reading and not given back when that fails, so that many parts, or one read
  // repeatedly, share a single limit.
  room_ -= about.size;
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(zip_, about.index, 0),
                                                               zip_fclose);
  if (!file) return false;
  // The size that a file claims may be any number, so memory grows with what is there.
  constexpr zip_uint64_t LEAST = 1 << 20;
  text.clear();
  while (text.size() < about.size) {
    // Each step at most doubles the text, but may add 1 MiB: a part of 5 MiB grows to 1, 2, 4 and
    // then 5 MiB.
    const size_t had = text.size(), part = std::min(about.size - had, std::max<zip_uint64_t>(LEAST, had));
    text.resize(had + part);
    if (zip_fread(file.get(), text.data() + had, part) != static_cast<zip_int64_t>(part)) return false;
  }
  return true;
}

bool BOOK::readParts() {
  std::string text;
  pugi::xml_document relations;
  if (!content("_rels/.rels", text) || !PARSEXML(relations, text, room_)) return false;
  for (pugi::xml_node relation : relations.document_element().children())
    if (lastWord(relation.attribute("Type").value(), '/') == "officeDocument")
      workbookpart_ = partOf("", relation.attribute("Target").value());
  if (!content(workbookpart_, workbooktext_) || !PARSEXML(workbook_, workbooktext_, room_)) return false;

  relationspart_ = relationsOf(workbookpart_);
  if (!content(relationspart_, text) || !PARSEXML(relations, text, room_)) return false;
  std::map<std::string, std::string> sheetparts; // by the relation's id
  for (pugi::xml_node relation : relations.document_element().children()) {
    const std::string_view type = lastWord(relation.attribute("Type").value(), '/');
    const std::string part = partOf(workbookpart_, relation.attribute("Target").value());
    if (type == "worksheet") sheetparts[relation.attribute("Id").value()] = part;
    if (type == "sharedStrings") textspart_ = part;
    if (type == "calcChain") orderpart_ = part;
  }
  // Sheets without cells, as those of charts, keep their place: local names count them.
  for (pugi::xml_node sheet : CHILDNAMED(workbook_.document_element(), "sheets").children()) {
    if (!ISNAMED(sheet, "sheet")) continue;
    std::string id;
    // The prefix in r:id is the file's own choice, so only the end is compared. sheetId has no
    // colon and doesn't match.
    for (pugi::xml_attribute attribute : sheet.attributes())
      if (std::string_view(attribute.name()).ends_with(":id")) id = attribute.value();
    // An id that leads to no worksheet gives an empty part here, for which content() returns
    // false.
    sheets.emplace_back(sheet.attribute("name").value(), sheetparts[id]);
  }
  // A name may have several entries, which definition() tells apart. The nodes belong to
  // workbook_, so it must not be parsed anew while they are in use.
  for (pugi::xml_node entry : CHILDNAMED(workbook_.document_element(), "definedNames").children())
    names_[CAPITALS(entry.attribute("name").value())].push_back(entry);
  return !sheets.empty();
}

bool BOOK::load(SHEET& sheet) {
  std::string text;
  return sheet.loaded || (content(sheet.part, text) && sheet.load(std::move(text), room_));
}

int BOOK::findSheet(std::string_view name) const {
  for (size_t i = 0; i < sheets.size(); ++i)
    if (SAMELETTERS(sheets[i].name, name)) return int(i);
  return -1;
}

// The sheet's own entry goes before the global one. If only sheets 0 and 2 define a name, sheet 1
// gets nothing, and so does -1, since others is 2; with a single such entry -1 would get it.
std::string BOOK::definition(std::string_view name, int sheet) const {
  std::string local, global, other;
  int others = 0;
  const auto entries = names_.find(CAPITALS(name));
  if (entries == names_.end()) return "";
  for (pugi::xml_node entry : entries->second) {
    pugi::xml_attribute place = entry.attribute("localSheetId");
    std::string& found = !place ? global : place.as_int() == sheet ? local : other;
    found = entry.text().get();
    others += &found == &other;
  }
  return !local.empty() ? local : !global.empty() ? global : sheet < 0 && others == 1 ? other : "";
}

const std::vector<std::string>& BOOK::sharedTexts() {
  if (textsknown_) return texts_;
  // Set before reading, so a missing or broken part leaves the list empty and isn't tried again.
  textsknown_ = true;
  std::string text;
  pugi::xml_document document;
  if (content(textspart_, text) && PARSEXML(document, text, room_))
    for (pugi::xml_node entry : document.document_element().children())
      if (ISNAMED(entry, "si")) texts_.push_back(RICHTEXT(entry));
  return texts_;
}

void BOOK::readTables(int sheet) {
  const std::string& part = sheets[sheet].part;
  std::string text;
  pugi::xml_document relations;
  if (!content(relationsOf(part), text) || !PARSEXML(relations, text, room_)) return;
  for (pugi::xml_node relation : relations.document_element().children()) {
    std::string content;
    pugi::xml_document document;
    if (lastWord(relation.attribute("Type").value(), '/') != "table" ||
        !this->content(partOf(part, relation.attribute("Target").value()), content) ||
        !PARSEXML(document, content, room_))
      continue;
    const pugi::xml_node root = document.document_element();
    const pugi::xml_attribute name = root.attribute("displayName");
    TABLEAREA table;
    table.name = (name ? name : root.attribute("name")).value();
    table.sheet = sheet;
    table.headings = root.attribute("headerRowCount").as_int(1);
    table.totals = root.attribute("totalsRowCount").as_int(0);
    for (pugi::xml_node column : CHILDNAMED(root, "tableColumns").children())
      if (ISNAMED(column, "tableColumn")) table.columns.push_back(column.attribute("name").value());
    // Of two tables with the same name the first stays. The key is made before try_emplace() moves
    // the table, as std::move() alone moves nothing.
    if (PARSEAREA(root.attribute("ref").value(), table.area))
      tables_.try_emplace(CAPITALS(table.name), std::move(table));
  }
}

// A table may lie on any sheet, so the first call reads them all. After that tables_ stays as it
// is, and the pointers hold as long as the book.
const TABLEAREA* BOOK::findTable(std::string_view name) {
  if (!tablesknown_)
    for (size_t sheet = 0; sheet < sheets.size(); ++sheet) readTables(int(sheet));
  tablesknown_ = true;
  const auto found = tables_.find(CAPITALS(name));
  return found == tables_.end() ? nullptr : &found->second;
}

bool BOOK::loadFormulas(SHEET& sheet) {
  if (sheet.loaded) return true;
  std::string text;
  if (sheet.plain || !content(sheet.part, text)) return false;
  // Finds an f element with or without a prefix, as <f> or <x:f>. Other hits, such as <font, only
  // cost a load; without a hit the sheet isn't unpacked for formulas again.
  sheet.plain = text.find("<f") == text.npos && text.find(":f") == text.npos;
  return !sheet.plain && sheet.load(std::move(text), room_);
}

// The texts have to live until the file is closed.
bool BOOK::replace(const std::string& part, const std::string& text) {
  const zip_int64_t place = zip_name_locate(zip_, part.c_str(), ZIP_FL_NOCASE);
  zip_source_t* source = zip_source_buffer(zip_, text.data(), text.size(), 0);
  // The archive takes over the source only if the replacement succeeds; otherwise it has to be
  // freed here.
  if (place < 0 || !source || zip_file_replace(zip_, place, source, 0) != 0) {
    zip_source_free(source);
    return false;
  }
  return zip_set_file_compression(zip_, place, ZIP_CM_DEFAULT, COMPRESSION) == 0;
}

// Removes a part and every mention of it.
bool BOOK::remove(const std::string& part, std::deque<std::string>& texts) {
  for (const std::string& list : {relationspart_, std::string("[Content_Types].xml")}) {
    std::string text;
    pugi::xml_document document;
    if (!content(list, text) || !PARSEXML(document, text, room_)) return false;
    pugi::xml_node root = document.document_element();
    for (pugi::xml_node entry = root.first_child(), next; entry; entry = next) {
      // Taken before the entry may be removed, as a removed node no longer leads to its sibling.
      next = entry.next_sibling();
      // Relations name the part by a Target relative to the workbook, content types by a PartName
      // from the root, such as /xl/calcChain.xml.
      const bool relation =
          entry.attribute("Target") && partOf(workbookpart_, entry.attribute("Target").value()) == part;
      if (relation || SAMELETTERS(entry.attribute("PartName").value(), "/" + part)) REMOVENODE(entry);
    }
    if (!replace(list, texts.emplace_back(XMLTEXT(document)))) return false;
  }
  return zip_delete(zip_, zip_name_locate(zip_, part.c_str(), ZIP_FL_NOCASE)) == 0;
}

// Tells spreadsheet programs to compute all formulas when they open the file.
void BOOK::askForCalculation() {
  pugi::xml_node root = workbook_.document_element(), calculation = CHILDNAMED(root, "calcPr");
  if (!calculation) {
    // The format fixes the order of these elements and the list follows it, so the last one found
    // is where calcPr has to go behind.
    pugi::xml_node before;
    for (const char* name : {"sheets", "functionGroups", "externalReferences", "definedNames"})
      if (pugi::xml_node node = CHILDNAMED(root, name)) before = node;
    calculation = root.insert_child_after(PREFIXED(root, "calcPr").c_str(), before);
  }
  calculation.remove_attribute("fullCalcOnLoad");
  calculation.append_attribute("fullCalcOnLoad") = "1";
}

bool BOOK::save() {
  // Has to come before the loop, which takes the texts of the sheets and would otherwise write the
  // outdated results.
  forgetResults();
  // The archive only points to these texts until zip_close() reads them. A deque leaves its
  // elements in place when it grows; a vector could move them.
  std::deque<std::string> texts;
  bool reordered = false;
  for (SHEET& sheet : sheets) {
    if (!sheet.changed) continue;
    reordered = reordered || sheet.lostformula;
    if (!replace(sheet.part, texts.emplace_back(sheet.takeText()))) return false;
  }
  if (texts.empty()) return true;
  askForCalculation();
  if (!replace(workbookpart_, texts.emplace_back(XMLTEXT(workbook_)))) return false;
  // The calculation chain lists cells with formulas, so it is wrong once one has lost its formula.
  // Spreadsheet programs can build it anew.
  if (reordered && !orderpart_.empty() && !remove(orderpart_, texts)) return false;

  // This packs the new archive into archive_, in memory; the file itself is still untouched.
  // Success also frees zip_, so the destructor must not see it again.
  if (zip_close(zip_) != 0) return false;
  zip_ = nullptr;
  return isCurrent() && writeFile();
}

bool BOOK::writeFile() {
  REPLACEDFILE place;
  std::FILE* file = OPENREPLACED(path, place);
  bool whole = file && zip_source_open(archive_) == 0;
  char buffer[1 << 16];
  zip_int64_t size = 0;
  while (whole && (size = zip_source_read(archive_, buffer, sizeof buffer)) > 0)
    whole = std::fwrite(buffer, 1, size, file) == size_t(size);
  // A read error gives -1 and ends the loop just as the end of the archive does, which gives 0.
  // Only after 0 may the draft take the file's place.
  whole = whole && size == 0 && SETTLEREPLACED(file, place);
  // After a success place is empty and this does nothing; otherwise it removes a draft that has a
  // name.
  DROPREPLACED(place);
  // fclose() stands before whole, so the file is closed after a failure too.
  return file && std::fclose(file) == 0 && whole;
}
