// A number, a text or nothing: what workbooks, databases and lists of values hand over.
#pragma once

#include <string>
#include <utility>

struct CELL {
  enum KIND : char { EMPTY, NUMBER, TEXT, UNTOUCHED }; // UNTOUCHED: what stands in its place stays
  KIND kind = EMPTY;
  double number = 0;
  std::string text;

  CELL() = default;
  CELL(double value) : kind(NUMBER), number(value) {}
  CELL(std::string value) : kind(TEXT), text(std::move(value)) {}
  static CELL untouched() {
    CELL cell;
    cell.kind = UNTOUCHED;
    return cell;
  }
  bool operator==(const CELL&) const = default;
};
