/*
 * Turns formulas into the solver's postfix instruction lists and feeds a model to it along two
 * paths. FORMULA::append joins lists and renumbers constants, and call builds compound formulas on
 * it. LOADED::load joins objective and rows into one list and hands it over in a single call,
 * while LOADED::loadRowWise sends them one at a time and then builds the model. Both need the
 * environment and model that the constructor makes.
 */
#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

void FORMULA::append(const FORMULA& other) {
  int shift = int(number.size());
  for (size_t i = 0; i < other.code.size(); ++i) {
    int word = other.code[i];
    code.push_back(word);
    // The operand is copied along with its word, so it is not read as an opcode. Appending 5 to 3
    // * x turns its PUSHNUM 0 into PUSHNUM 1, as 3 already holds place 0.
    if (HASOPERAND(word) && i + 1 < other.code.size())
      code.push_back(other.code[++i] + (word == SC_PUSHNUM ? shift : 0));
  }
  number.insert(number.end(), other.number.begin(), other.number.end());
}

FORMULA column(int j) {
  FORMULA result;
  result.code = {SC_PUSHVAR, j};
  return result;
}

FORMULA parameter(int r) {
  FORMULA result;
  result.code = {SC_PUSHRNDV, r};
  return result;
}

FORMULA call(int opcode, std::initializer_list<FORMULA> arguments) {
  FORMULA result;
  for (const FORMULA& argument : arguments) result.append(argument);
  result.code.push_back(opcode);
  if (opcode == SC_USER || opcode == SC_MIN || opcode == SC_MAX || opcode == SC_MULTINV)
    result.code.push_back(int(arguments.size()));
  return result;
}

LOADED::LOADED() {
  environment = QScreateEnvProdCode(0, nullptr);
  handle = QScreateModel(environment, nullptr);
}
LOADED::~LOADED() {
  EXPECT_EQ(QSdeleteEnv(&environment), 0);
}

int LOADED::load(const SMALLMODEL& model) {
  FORMULA all;
  std::vector<int> begin, length;
  std::string rowType;
  auto add = [&](const FORMULA& row) {
    begin.push_back(int(all.code.size()));
    all.append(row);
    length.push_back(int(all.code.size()) - begin.back());
  };
  // The objective goes first: entry 0 of begin and length is its own, and the rows follow from
  // entry 1. For 3 * x + 5 * y + 2 with x <= 4 next, begin is 0 and 14, length 14 and 5.
  add(model.objective);
  for (const RELATION& row : model.rows) {
    add(row.difference);
    rowType += row.type;
  }
  return QSloadNLPCode(handle, int(model.rows.size()), 1, int(model.columnType.size()),
                       int(all.number.size()), &model.sense, rowType.data(), model.columnType.data(),
                       all.code.data(), int(all.code.size()), nullptr, all.number.data(), nullptr, &begin[0],
                       &length[0], begin.data() + 1, length.data() + 1, model.lower.data(),
                       model.upper.data());
}

int LOADED::loadRowWise(const SMALLMODEL& model) {
  if (int error = QSloadLPInstRowWise(handle, int(model.rows.size()), 1, int(model.columnType.size()),
                                      model.columnType.data(), nullptr, nullptr, model.lower.data(),
                                      model.upper.data()))
    return error;
  FORMULA sent; // only its constants count here
  auto send = [&](FORMULA row, auto add) {
    // Constants are counted through everything sent so far, so each PUSHNUM moves by that number.
    // The operand of PUSHVAR is stepped over, lest a column number be taken for an opcode.
    for (size_t i = 0; i < row.code.size(); ++i)
      if (row.code[i] == SC_PUSHNUM)
        row.code[++i] += int(sent.number.size());
      else if (row.code[i] == SC_PUSHVAR)
        ++i;
    sent.number.insert(sent.number.end(), row.number.begin(), row.number.end());
    if (int error = QSaddLRWNumbers(handle, int(row.number.size()), row.number.data(), nullptr)) return error;
    return add(int(row.code.size()), row.code.data());
  };
  if (int error = send(model.objective, [&](int length, const int* code) {
        return QSaddLRWobjective(handle, model.sense, length, code, nullptr);
      }))
    return error;
  for (const RELATION& row : model.rows)
    if (int error = send(row.difference, [&](int length, const int* code) {
          return QSaddLRWconstraint(handle, row.type, length, code, nullptr);
        }))
      return error;
  return QSbuildLRWModel(handle);
}

void expectNear(const std::vector<double>& expected, const std::vector<double>& found, double tolerance,
                const char* what) {
  // found may be longer than expected; an empty expected compares nothing.
  ASSERT_LE(expected.size(), found.size());
  for (size_t i = 0; i < expected.size(); ++i)
    EXPECT_NEAR(expected[i], found[i], tolerance) << what << " " << i;
}
