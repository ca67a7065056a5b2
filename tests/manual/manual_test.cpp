// The manual and the README tell the truth: their examples run and print what they show, and the manual names
// all that the program has.
#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "engine/commands/command_table.h"
#include "engine/commands/help_texts.h"
#include "engine/compiler/token_table.h"
#include "engine/core/option_state.h"
#include "engine/session/option_table.h"

namespace fs = std::filesystem;

namespace {

using WORDS = std::set<std::string>;

// A fenced block: ```talmo runs, a model alone with GO behind it, ```text behind it is what that prints, and
// ```file NAME is written to the folder in which the page's examples run, beside a database and files
// of examples/. The terminal has no charts: ```charts are lines of examples/charts.tmt, which a test of the
// desktop program runs.
struct FENCE {
  std::string kind, name, text;
  int line = 0;
};

struct PAGE {
  std::vector<FENCE> blocks;
  std::vector<std::string> entries; // headings, and the first cells of table rows
  std::vector<std::string> rows;    // these rows whole
};

PAGE readPage(const fs::path& path) {
  PAGE page;
  std::ifstream file(path);
  std::string line;
  bool inside = false;
  for (int number = 1; std::getline(file, line); ++number) {
    if (line.starts_with("```")) {
      inside = !inside;
      if (!inside) continue;
      std::istringstream words(line.substr(3));
      FENCE& block = page.blocks.emplace_back();
      words >> block.kind >> block.name;
      block.line = number;
    } else if (inside) {
      page.blocks.back().text += line + '\n';
    } else if (line.starts_with("#")) {
      page.entries.push_back(line);
    } else if (line.starts_with("| ")) {
      page.entries.push_back(line.substr(0, line.find(" |", 1)));
      page.rows.push_back(line);
    }
  }
  return page;
}

// Blanks at the ends go, and others count as one.
std::string collapsed(const std::string& line) {
  std::istringstream words(line);
  std::string result, word;
  while (words >> word) result += (result.empty() ? "" : " ") + word;
  return result;
}

std::string contents(const fs::path& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return text.str();
}

std::string printed(const fs::path& folder, const std::string& script) {
  std::ofstream(folder / "script") << script;
  const std::string command =
      "cd '" + folder.string() +
      "' && env -u TALMO_15_CNF_FILE -u TALMO_15_HOME ODBCINI=odbc.ini timeout 60 '" TALMO
      "' <script >output 2>&1";
  EXPECT_EQ(std::system(command.c_str()), 0);
  return contents(folder / "output");
}

// Each line of the page stands in the output, behind the one before it.
void expectLines(const std::string& shown, const std::string& output) {
  std::istringstream wanted(shown), lines(output);
  std::string line, candidate;
  while (std::getline(wanted, line)) {
    line = collapsed(line);
    if (line.empty()) continue;
    bool found = false;
    while (!found && std::getline(lines, candidate)) found = collapsed(candidate) == line;
    if (!found) {
      ADD_FAILURE() << "not printed: " << line << "\n" << output;
      return;
    }
  }
}

std::vector<fs::path> pages() {
  std::vector<fs::path> found;
  for (const fs::directory_entry& file : fs::directory_iterator(MANUAL))
    if (file.path().extension() == ".md") found.push_back(file.path());
  return found;
}

// The end of a link to a heading, as the desktop program and others make it.
std::string anchorOf(const std::string& heading) {
  std::string anchor;
  for (const char c : heading.substr(heading.find(' ') + 1)) {
    if (c == ' ') anchor += '-';
    if (std::isalnum(static_cast<unsigned char>(c)) || c == '-' || c == '_')
      anchor += char(std::tolower(static_cast<unsigned char>(c)));
  }
  return anchor;
}

// What the entries of a page name in the form of the pattern's first group.
WORDS documented(const char* page, const std::regex& form) {
  WORDS names;
  for (const std::string& entry : readPage(fs::path(MANUAL) / page).entries)
    for (std::sregex_iterator match(entry.begin(), entry.end(), form), end; match != end; ++match)
      names.insert((*match)[1]);
  return names;
}

void expectSame(const WORDS& manual, const WORDS& program) {
  for (const std::string& name : program) EXPECT_TRUE(manual.contains(name)) << "missing: " << name;
  for (const std::string& name : manual) EXPECT_TRUE(program.contains(name)) << "does not exist: " << name;
}

void checkExamples(const fs::path& path) {
  std::string place = (fs::temp_directory_path() / "manual-XXXXXX").string();
  ASSERT_TRUE(mkdtemp(place.data()));
  for (const char* example : {"workbook.xlsx", "diet.lp", "odbc.ini", "shop.db"})
    fs::copy(SOURCE "/examples/" + std::string(example), place);
  fs::copy(SOURCE "/examples", fs::path(place) / "examples");
  const PAGE page = readPage(path);
  for (size_t i = 0; i < page.blocks.size(); ++i) {
    const FENCE& block = page.blocks[i];
    if (block.kind == "file") std::ofstream(fs::path(place) / block.name) << block.text;
    SCOPED_TRACE(path.filename().string() + ":" + std::to_string(block.line));
    if (block.kind == "charts") expectLines(block.text, contents(SOURCE "/examples/charts.tmt"));
    if (block.kind != "talmo") continue;
    const bool shown = i + 1 < page.blocks.size() && page.blocks[i + 1].kind == "text";
    const std::string expected = shown ? page.blocks[i + 1].text : "";
    const std::string output = printed(place, block.text + (block.text.ends_with("\nEND\n") ? "GO\n" : ""));
    expectLines(expected, output);
    if (expected.find("[Error Code:") == std::string::npos) {
      EXPECT_EQ(output.find("[Error Code:"), std::string::npos) << output;
    }
  }
  fs::remove_all(place);
}

TEST(Manual, ExamplesPrintWhatThePagesShow) {
  for (const fs::path& page : pages()) checkExamples(page);
  checkExamples(SOURCE "/README.md");
}

TEST(Manual, LinksLeadToHeadings) {
  const std::regex link(R"(\]\(([a-z-]*\.md)?(#([^)]*))?\))");
  for (const fs::path& page : pages()) {
    const std::string text = contents(page);
    for (std::sregex_iterator match(text.begin(), text.end(), link), end; match != end; ++match) {
      const fs::path target = (*match)[1].matched ? fs::path(MANUAL) / match->str(1) : page;
      WORDS anchors{""};
      for (const std::string& entry : readPage(target).entries)
        if (entry.starts_with("#")) anchors.insert(anchorOf(entry));
      EXPECT_TRUE(fs::exists(target) && anchors.contains(match->str(3)))
          << page.filename() << ": " << match->str();
    }
  }
}

TEST(Manual, NamesAllFunctions) {
  WORDS functions{"@FILE"}; // the reader's own
  for (int token = 1; token <= NTOKENS; ++token) {
    const std::string text = TOKENTABLE[token].text;
    if (text.starts_with("@")) functions.insert(text.substr(0, text.find('(')));
  }
  expectSame(documented("functions.md", std::regex("(@[A-Z0-9]+)")), functions);

  // HELP MODEL leaves out those that no model may use.
  for (const char* unused : {"@WKX", "@IMPORT", "@SYSTEM", "@RIM", "@SPDISTSTPA", "@SPDISTWLCX"})
    functions.erase(unused);
  WORDS helped;
  const std::string help(HELPTOPICS[0].text);
  const std::regex name("\\n     (@[A-Z0-9]+)");
  for (std::sregex_iterator match(help.begin(), help.end(), name), end; match != end; ++match)
    helped.insert(match->str(1));
  expectSame(helped, functions);
}

TEST(Manual, NamesAllOptionsWithTheirDefaults) {
  WORDS options, manual;
  for (int k = 1; k <= NOPTIONS; ++k) {
    char value[32] = "NONE";
    if (OPTIONTABLE[k].kind != OPTION_HURDLE)
      std::snprintf(value, sizeof value, "%.6g", OPTIONTABLE[k].initial);
    options.insert(OPTIONTABLE[k].name + std::string(" = ") + value);
  }
  for (const std::string& row : readPage(fs::path(MANUAL) / "options.md").rows) {
    std::smatch found;
    if (std::regex_search(row, found, std::regex("^\\| `([A-Z0-9]+)` \\| (\\S+) \\|")))
      manual.insert(found.str(1) + " = " + found.str(2));
  }
  expectSame(manual, options);
}

// The manual writes words out, the program knows their beginnings.
TEST(Manual, NamesAllCommands) {
  WORDS commands;
  const COMMAND* end = CMDTABLE + NCOMMANDS + 1;
  for (const COMMAND* command = CMDTABLE; command != end; ++command)
    if (*command->word) commands.insert(command->word);
  WORDS manual;
  for (const std::string& word : documented("commands.md", std::regex("`([A-Z]+)"))) {
    const COMMAND* found = std::find_if(CMDTABLE, end, [&](const COMMAND& command) {
      return *command.word && word.starts_with(command.word);
    });
    manual.insert(found == end ? word : found->word);
  }
  expectSame(manual, commands);
}

TEST(Manual, NamesAllMessages) {
  WORDS messages;
#define MESSAGE(NAME, NUMBER, VIEW, TEXT) messages.insert(#NUMBER);
#define OLDMESSAGE(NUMBER, VIEW, TEXT)
#include "engine/messages/catalogue.inc"
#undef MESSAGE
#undef OLDMESSAGE
  expectSame(documented("messages.md", std::regex("^#+ ([0-9]+)\\. ")), messages);
}

} // namespace
