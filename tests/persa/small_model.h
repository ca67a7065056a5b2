// Small models written as formulas, handed to the solver library as instruction lists.
#pragma once

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/persa9.h"

#include <initializer_list>
#include <string>
#include <vector>

// A formula is its instruction list; constants are numbered from 0 in each.
struct FORMULA {
  std::vector<int> code;
  std::vector<double> number;

  FORMULA() = default;
  FORMULA(double value) : code{SC_PUSHNUM, 0}, number{value} {}
  FORMULA(int value) : FORMULA(double(value)) {}

  // Appends another formula's words; its constants move behind this one's.
  void append(const FORMULA& other);
};

FORMULA column(int j);
FORMULA parameter(int r);                                           // random
FORMULA call(int opcode, std::initializer_list<FORMULA> arguments); // counts them for USER, MIN, MAX, MULTINV
inline FORMULA operator+(const FORMULA& a, const FORMULA& b) {
  return call(SC_PLUS, {a, b});
}
inline FORMULA operator-(const FORMULA& a, const FORMULA& b) {
  return call(SC_MINUS, {a, b});
}
inline FORMULA operator*(const FORMULA& a, const FORMULA& b) {
  return call(SC_MULTIPLY, {a, b});
}
inline FORMULA operator/(const FORMULA& a, const FORMULA& b) {
  return call(SC_DIVIDE, {a, b});
}
inline FORMULA operator-(const FORMULA& a) {
  return call(SC_NEGATE, {a});
}

struct RELATION {
  char type;
  FORMULA difference;
};
inline RELATION operator<=(const FORMULA& a, const FORMULA& b) {
  return {'L', a - b};
}
inline RELATION operator>=(const FORMULA& a, const FORMULA& b) {
  return {'G', a - b};
}
inline RELATION operator==(const FORMULA& a, const FORMULA& b) {
  return {'E', a - b};
}

struct SMALLMODEL {
  int sense = 1; // 1 minimise, -1 maximise
  std::string columnType;
  std::vector<double> lower, upper;
  FORMULA objective;
  std::vector<RELATION> rows;
};

// An environment with one model in it, both gone at the end.
class LOADED {
public:
  LOADED();
  ~LOADED();
  int load(const SMALLMODEL& model);
  int loadRowWise(const SMALLMODEL& model);
  operator int() const { return handle; }

  int environment, handle;
};

void expectNear(const std::vector<double>& expected, const std::vector<double>& found, double tolerance,
                const char* what);
