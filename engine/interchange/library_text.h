// Writes a model that the solver library holds (state.gen.QSMODEL) as statements of the modelling language,
// which compile again.
#pragma once

#include <string_view>
#include <vector>

#include "engine/interchange/model_names.h"
#include "engine/messages/numbers.h"
#include "engine/session/model_text.h"

class LIBRARYTEXT {
public:
  LIBRARYTEXT(ENGINESTATE& state, const MODELNAMES& names) : state_(state), names_(names) {}

  // These answer 0, or the number of the message to raise.
  FAILURE open(); // reads the instruction lists, before any row is written
  FAILURE row(int constraint);
  FAILURE
  declarations(const std::vector<std::string>& sets); // sets, semicontinuous columns, types and bounds

  // Statements without a label stand in line as long as there is room; `flush` begins a new line.
  void declare(std::string_view statement);
  void flush();

  bool isLinear(int constraint) const { return !nonlinear_[constraint + 1]; }
  bool hasObjective();                     // besides 0
  void useLists(const SCALARSTATE& store); // writes all rows from lists of the engine's own

  TEXTLINES lines;

private:
  void write(std::string_view label, std::string_view text);
  FAILURE linearRow(int constraint, std::string& text);
  FAILURE linearObjective(std::string& text);
  FAILURE listedRow(int constraint, std::string& text);
  FAILURE semicontinuous();
  FAILURE sets(const std::vector<std::string>& names);
  FAILURE typesAndBounds();

  ENGINESTATE& state_;
  const MODELNAMES& names_;
  std::vector<char> nonlinear_, type_; // the objective is the first row
  bool lists_ = false;                 // also tell the linear rows
  std::vector<int> words_, begin_, length_;
  std::vector<double> numbers_;
  std::vector<int> column_; // of the row in work
  std::vector<double> coefficient_;
  std::string pending_;
};

// The whole model, from MODEL: to END. `title`: in place of the one that the library has; `report`: tell how
// many names had to change. 0 done; otherwise a message has been raised: 2 the library refused the model's
// data, 3 a function that the language does not have, 5 no memory, 6 another call of the library failed.
[[nodiscard]] int MODELTOTEXT(ENGINESTATE& state, TEXTLINES& lines, std::string_view title = {},
                              bool report = false);
