// Turns the scalar instruction list of a row back into an expression of the modelling language.
#pragma once

#include <functional>
#include <string>

struct SCALARLIST {
  const int* words;
  int count;
  const double* constants; // constant k of the list is constants[k]
};

enum TEXTRELATION { TEXT_LE, TEXT_EQ, TEXT_GE, TEXT_OBJECTIVE };
// With a blank in front; `property` is what the solver library knows of the row.
const char* RELATIONTEXT(TEXTRELATION relation, int property);

// The text begins with a blank and has no ";". `name` gives a column its name, from 0, or a random variable.
// False: the list holds an opcode without a written form, which is left in `opcode`.
using NAMEOF = std::function<std::string(bool random, int number)>;
[[nodiscard]] bool INSTRTOTEXT(const SCALARLIST& list, TEXTRELATION relation, int property,
                               const NAMEOF& name, std::string& text, int& opcode);
