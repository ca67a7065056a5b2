// Inside of a workbook: its sheets, names and shared texts, as the parts of the file hold them.
#pragma once

#include <sys/stat.h>
#include <zip.h>

#include <deque>
#include <unordered_map>

#include "platform/spreadsheet/sheet.h"

struct BOOK {
  ~BOOK();
  [[nodiscard]] bool open(const std::string& file);
  [[nodiscard]] bool load(SHEET& sheet);         // unless it is loaded
  [[nodiscard]] bool loadFormulas(SHEET& sheet); // false: it has none
  int findSheet(std::string_view name) const;    // in any letter case; -1: none
  // What a name stands for when a formula of a sheet uses it, or anybody else (-1); empty: there is no such
  // name, or several sheets have one.
  std::string definition(std::string_view name, int sheet) const;
  const std::vector<std::string>& sharedTexts();
  const TABLEAREA* findTable(std::string_view name); // in any letter case; null: there is none

  // Removes the stored results of all formulas that depend on the cells written so far.
  void forgetResults();
  bool isCurrent() const;   // nobody has changed the file since it was opened
  bool isProtected() const; // against writing, even by the administrator
  [[nodiscard]] bool save();

  std::deque<SHEET> sheets;
  std::vector<CELLRANGE> written; // cells whose dependents still have their results
  std::string path;

private:
  [[nodiscard]] bool readFile();
  [[nodiscard]] bool content(const std::string& part, std::string& text);
  [[nodiscard]] bool readParts();
  void readTables(int sheet);
  [[nodiscard]] bool replace(const std::string& part, const std::string& text);
  [[nodiscard]] bool remove(const std::string& part, std::deque<std::string>& texts);
  void askForCalculation();
  [[nodiscard]] bool writeFile();

  zip_source_t* archive_ = nullptr;
  zip_t* zip_ = nullptr;
  struct stat opened_ = {};
  std::string workbookpart_, relationspart_, textspart_, orderpart_;
  std::string workbooktext_;
  pugi::xml_document workbook_;
  std::unordered_map<std::string, std::vector<pugi::xml_node>>
      names_;       // in capitals; each sheet may have its own
  size_t room_ = 0; // memory that the parts may still take
  std::vector<std::string> texts_;
  bool textsknown_ = false;
  std::unordered_map<std::string, TABLEAREA> tables_; // by their names in capitals
  bool tablesknown_ = false;
};
