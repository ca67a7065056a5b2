// A program that shares its memory with models. What else the engine asks is answered by the library.
#include <algorithm>
#include <cmath>
#include <map>

#include "callable/talmo.h"
#include "tests/support/solving_engine.h"

namespace {

// Stands for the memory of the calling program. The functions below, which the engine calls, reach
// it as a global, so each test starts by resetting it.
struct PROGRAM {
  std::map<int, std::vector<double>> values; // by the pointer's number
  std::map<int, std::vector<std::string>> names;
  std::vector<int> errors;
} program;

} // namespace

// The engine must ask for exactly as many values as there are. A pointer never filled gets an
// empty entry here, so any count but 0 is refused.
int GETPTRVALS(void*, int pointer, int count, double* values) {
  const auto& ours = program.values[pointer];
  if (count != int(ours.size())) return 1;
  std::copy(ours.begin(), ours.end(), values);
  return 0;
}
// Pointers above 9 report a failure, though the values are stored; the case with '10' relies on
// it.
int PUTPTRVALS(void*, int pointer, int count, const double* values) {
  program.values[pointer].assign(values, values + count);
  return pointer > 9;
}
// count tells how many names there are, even if fewer fit. copy neither pads nor terminates a
// name, so the rest of its field is left as the caller filled it.
int GETPTRNAMES(void*, int pointer, int capacity, int width, char* names, int* count) {
  const auto& ours = program.names[pointer];
  *count = int(ours.size());
  for (int i = 0; i < std::min(capacity, *count); ++i) ours[i].copy(names + i * width, width);
  return ours.empty();
}
int PUTPTRSET(void*, int pointer, int count, int width, const char* names) {
  for (int i = 0; i < count; ++i) {
    std::string name(names + i * width, width);
    // Names come in fields of fixed width, filled up with blanks; one that takes the full width
    // has no blank, and substr keeps it whole.
    program.names[pointer].push_back(name.substr(0, name.find(' ')));
  }
  return 0;
}
void SIGERROR(void*, int error, const char*, int) {
  program.errors.push_back(error);
}

namespace {

std::vector<int> errorsOf(const char* model) {
  program.errors.clear();
  SolvingEngine().solve(model);
  return program.errors;
}

TEST(Pointers, HandOverSetsAndValuesInBothDirections) {
  program = {};
  // The two dots stand for the days between, so D has TUE as well, which U uses. The four names
  // for U make two pairs.
  program.names = {{1, {"saw", "AXE"}}, {2, {"MON", "..", "WED"}}, {3, {"SAW", "TUE", "AXE", "WED"}}};
  // Pointer 2 serves A and B for the two members of U, alternating: A gets 10 and 30, B gets 20
  // and 40.
  program.values = {{1, {5, 3}}, {2, {10, 20, 30, 40}}};
  EXPECT_EQ(
      errorsOf("SETS: P/ @POINTER( 1)/: C, X; D/ @POINTER( 2)/; U( P, D)/ @POINTER( 3)/: A, B; ENDSETS "
               "DATA: C = @POINTER( '1'); A, B = @POINTER( '2'); @POINTER( '4') = X; @POINTER( '5') = P; "
               "@POINTER( '6') = U; ENDDATA "
               "CALC: @POINTER( 1 + 6) = B, A; A = @POINTER( 1); @POINTER( 8) = A; ENDCALC "
               "MAX = @SUM( P: C * X); @FOR( P( I): X( I) <= 10); @SUM( P: X) <= 15;"),
      std::vector<int>());
  // The first X earns 5 a unit and goes to its limit of 10; the total of 15 leaves 5 for the
  // second.
  EXPECT_EQ(program.values[4], (std::vector<double>{10, 5}));
  EXPECT_EQ(program.names[5], (std::vector<std::string>{"SAW", "AXE"}));
  EXPECT_EQ(program.names[6], program.names[3]);
  // Unlike the reading above, writing gives all of B and then all of A.
  EXPECT_EQ(program.values[7], (std::vector<double>{20, 40, 10, 30})); // object by object
  EXPECT_EQ(program.values[8], (std::vector<double>{5, 3}));
}

TEST(Pointers, TellWhatGoesWrong) {
  program = {};
  // Three names suit a simple set but can't be split into pairs for Q( P, P).
  program.names = {{1, {"A", "B", "C"}}};
  // Two values match the two members of P, so it is the NAN that makes this pointer fail.
  program.values = {{3, {1, NAN}}};
  const std::string sets = "SETS: P/ A B/: X; ENDSETS ";
  const struct {
    const char* statements;
    std::vector<int> errors;
  } CASES[] = {
      {"DATA: X = @POINTER( '2.5'); ENDDATA", {144}},
      {"DATA: X = @POINTER( '1', '2'); ENDDATA", {144}},
      {"DATA: X = @POINTER( '3000000000'); ENDDATA", {144}},
      {"DATA: X = @POINTER( '3'); ENDDATA", {107}}, // one is missing
      {"DATA: X = @POINTER( '1'); ENDDATA", {107}}, // refused
      {"CALC: X = @POINTER( 1); ENDCALC", {107}},
      {"CALC: X = @POINTER( '1'); ENDCALC", {217}},
      {"DATA: @POINTER( '10') = X; ENDDATA", {107, 134}},
      {"DATA: @POINTER( '1') = P, X; ENDDATA", {283, 134}},
      {"SETS: Q( P, P)/ @POINTER( 1)/; ENDSETS", {163}},
      {"SETS: Q/ @POINTER( 2)/; ENDSETS", {107}}, // refused
  };
  // The added objective and limit make a model that can be solved by itself, so the errors come
  // from the statement under test. Their order counts too.
  for (const auto& [statements, errors] : CASES)
    EXPECT_EQ(errorsOf((sets + statements + " MAX = Y; Y <= 1;").c_str()), errors) << statements;
}

} // namespace
