#include "engine/executors/uncertainty.h"

#include <algorithm>

#include "engine/core/attribute_elements.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/distribution_kinds.h"
#include "engine/executors/machine.h"
#include "engine/executors/outcome_order.h"
#include "platform/numerics/distributions.h"

namespace {
bool isCorrelation(int opcode) {
  return opcode >= OP_SPCORRSPEAR && opcode <= OP_SPCORRLPEAR;
}

ERRCTX about(const std::string& text) {
  ERRCTX context;
  context.text = text;
  return context;
}

ERRCTX about(double value) {
  ERRCTX context;
  context.values[1] = value;
  context.zeros = true;
  return context;
}
} // namespace

bool ISUNCERTAINTY(int opcode) {
  switch (opcode) {
  case OP_SPSTGVAR:
  case OP_SPSTGRND:
  case OP_SPSTGROW:
  case OP_SPSMPSIZ:
  case OP_SPTBLSHAPE:
  case OP_SPTBLOUTC:
  case OP_SPTBLINST:
  case OP_SPTBLRNDV:
  case OP_SPDISTTABLE:
  case OP_SPDSTSTBLPAR:
  case OP_SPDSTWILCOX:
  case OP_SPCHANCE: return true;
  default: return isCorrelation(opcode) || DISTRIBUTIONBYOPCODE(opcode);
  }
}

std::pair<int, int> UNCERTAINPLACES(int opcode, int arguments) {
  switch (opcode) {
  case OP_SPSTGVAR:
  case OP_SPSTGRND:
  case OP_SPSTGROW:
  case OP_SPCHANCE: return {2, 2};
  case OP_SPTBLRNDV: return {2, arguments};
  case OP_SPDISTTABLE: return {1, arguments}; // attributes, not values to wait for
  case OP_SPSMPSIZ:
  case OP_SPTBLSHAPE:
  case OP_SPTBLOUTC:
  case OP_SPTBLINST: return {1, 0};
  default: return isCorrelation(opcode) ? std::pair{1, 2} : std::pair{arguments, arguments};
  }
}

void MACHINE::uncertainty(int opcode) {
  switch (opcode) {
  case OP_SPSTGVAR:
  case OP_SPSTGRND: return variableStage(opcode == OP_SPSTGRND);
  case OP_SPSTGROW: return noteRow(2, ROWNOTE::STAGE, stageArgument(1, 0, MSG_STAGEUSE), MSG_STAGEUSE);
  case OP_SPSMPSIZ: return sampleSize();
  case OP_SPTBLSHAPE: return outcomeTable();
  case OP_SPTBLOUTC: return outcome();
  case OP_SPTBLINST: return tableInstance();
  case OP_SPTBLRNDV: return randomVariables();
  case OP_SPDISTTABLE: return attributeTable();
  case OP_SPCORRLPEAR:
  case OP_SPCORRLKEND:
  case OP_SPCORRSPEAR: return correlation(OP_SPCORRLPEAR - opcode + 1);
  case OP_SPCHANCE: return chanceSet();
  default: return distributed(opcode);
  }
}

// Makes the model a stochastic one with at least these stages.
void MACHINE::makeStages(int last) {
  if (!GROWTOINDEX(state, last)) stop(MSG_SYSTEMMEMORY);
}

int MACHINE::stageArgument(int entry, int least, int status) {
  const double stage = numberArgument(entry, status);
  if (!ISWHOLE(stage) || stage < least - 0.5 || stage >= HUGECOUNT) stop(MSG_STAGEVALUE);
  return int(std::lround(stage));
}

// @SPSTGVAR and @SPSTGRNDV: a stage and a variable.
void MACHINE::variableStage(bool random) {
  const int stage = stageArgument(1, random, MSG_STAGEUSE), variable = variableArgument(2, MSG_STAGEUSE);
  if (random && VARSTATE[variable] >= VS_FIXED) stop(MSG_STAGEUSE); // nothing is random about it
  makeStages(stage);
  int& place = ints(state, state.vars.VARSTAGE)[variable];
  if (place != HUGECOUNT) stop(MSG_STAGETWICE);
  place = random ? -stage - 1 : stage;
  ints(state, state.vars.VARSTAGESET)[variable] = 1;
}

// Lets a random variable follow the distribution of an instance. It may be declared later.
void MACHINE::bind(int variable, int instance) {
  makeStages(0);
  int& place = ints(state, state.vars.SPRVDIST)[variable];
  if (place != 0) stop(MSG_SECONDDISTRIBUTION);
  place = instance;
  state.stoch.SPINSTANCES[instance - 1].variables.push_back(variable);
}

// @SPDISTNORM and its kin: parameters and a random variable.
void MACHINE::distributed(int opcode) {
  const int variable = variableArgument(SP, MSG_DISTRIBUTION);
  SPDISTRIBUTION follows{0};
  for (int entry = 1; entry < SP; ++entry) follows.numbers.push_back(numberArgument(entry, MSG_DISTRIBUTION));
  const DISTRIBUTIONROW* row = DISTRIBUTIONBYOPCODE(opcode);
  if (!row) stop(MSG_DISTRIBUTION); // two are only names
  const int bad = BADPARAMETER(row->distribution, follows.numbers.data());
  if (bad >= 0) stop(MSG_DISTRIBUTIONPARAMETER, about(follows.numbers[bad]));
  follows.kind = row->distribution;
  state.stoch.SPDISTS.push_back(std::move(follows));
  bind(variable, newInstance("", int(state.stoch.SPDISTS.size())));
}

int MACHINE::newInstance(std::string name, int distribution) {
  state.stoch.SPINSTANCES.push_back({std::move(name), distribution, record.LINE, {}});
  return int(state.stoch.SPINSTANCES.size());
}

// The label of a table, an instance or a set, in upper case.
std::string MACHINE::labelArgument(int entry, int status) {
  if (TAG[entry] != TAG_TEXT) stop(status);
  std::string label = text(entry);
  UPCASELINE(label);
  if (label.empty()) stop(status);
  if (label.size() > NAMEWIDTH) stop(MSG_LONGNAME);
  return label;
}

// @SPTABLESHAPE: a name, the number of outcomes and that of random variables.
void MACHINE::outcomeTable() {
  const std::string name = labelArgument(1, MSG_DISTRIBUTION);
  if (FINDNAMED(state.stoch.SPDISTS, name) > 0) stop(MSG_NAMETAKEN, about(name));
  const double outcomes = numberArgument(2, MSG_DISTRIBUTION), width = numberArgument(3, MSG_DISTRIBUTION);
  for (double count : {outcomes, width})
    if (!ISWHOLE(count) || count < 0.5 || count >= HUGECOUNT) stop(MSG_DISTRIBUTIONPARAMETER, about(count));
  SPDISTRIBUTION table{DIST_TABLE, name};
  table.outcomes = int(std::lround(outcomes));
  table.width = int(std::lround(width));
  state.stoch.SPDISTS.push_back(std::move(table));
}

// @SPTABLEOUTC: a table, a probability, and a value for each of its random variables.
void MACHINE::outcome() {
  if (SP < 3) stop(MSG_OUTCOMEUSE);
  const std::string name = labelArgument(1, MSG_OUTCOMEUSE);
  const int number = FINDNAMED(state.stoch.SPDISTS, name);
  if (number == 0) stop(MSG_UNKNOWNTABLE, about(name));
  SPDISTRIBUTION& table = state.stoch.SPDISTS[number - 1];
  const size_t whole = size_t(table.outcomes) * (table.width + 1);
  if (SP - 2 != table.width || table.numbers.size() == whole) stop(MSG_OUTCOMECOUNT, about(name));
  const double probability = numberArgument(2, MSG_OUTCOMEUSE);
  if (!(probability >= 0 && probability <= 1)) stop(MSG_DISTRIBUTIONPARAMETER, about(probability));
  for (int entry = 2; entry <= SP; ++entry) table.numbers.push_back(numberArgument(entry, MSG_OUTCOMEUSE));
}

// @SPTABLEINST: a table and a name for one use of it.
void MACHINE::tableInstance() {
  const std::string table = labelArgument(1, MSG_TABLEINSTUSE), name = labelArgument(2, MSG_TABLEINSTUSE);
  const int number = FINDNAMED(state.stoch.SPDISTS, table);
  if (number == 0) stop(MSG_UNKNOWNTABLE, about(table));
  if (FINDNAMED(state.stoch.SPINSTANCES, name) > 0) stop(MSG_NAMETAKEN, about(name));
  newInstance(name, number);
}

// @SPTABLERNDV: an instance, and random variables in the order of the table's values, or the next ones.
void MACHINE::randomVariables() {
  if (SP < 2) stop(MSG_TABLERNDVUSE);
  const std::string name = labelArgument(1, MSG_TABLERNDVUSE);
  const int number = FINDNAMED(state.stoch.SPINSTANCES, name);
  if (number == 0) stop(MSG_UNKNOWNTABLE, about(name));
  const SPINSTANCE& instance = state.stoch.SPINSTANCES[number - 1];
  const int width = state.stoch.SPDISTS[instance.distribution - 1].width;
  if (int(instance.variables.size()) + SP - 1 > width) stop(MSG_RANDOMCOUNT, about(name));
  for (int entry = 2; entry <= SP; ++entry) bind(variableArgument(entry, MSG_TABLERNDVUSE), number);
}

// @SPDISTTABLE: attributes that hold outcome after outcome, the random variables, and the probabilities.
void MACHINE::attributeTable() {
  for (int entry = 1; entry <= SP; ++entry)
    if (TAG[entry] != TAG_ATTR) stop(MSG_SPTABLEUSE);
  const ELEMENTS outcomes(state, AUX1[1]), random(state, AUX1[2]);
  const int probability = SP > 2 ? AUX1[3] : 0, width = random.count;
  const int count = width > 0 ? outcomes.count / width : 0;
  if (count * width != outcomes.count || count == 0 ||
      (probability > 0 && ELEMENTS(state, probability).count != count))
    stop(MSG_OUTCOMECOUNT, about(GETNAME(state, state.sets.ATTRNAMES, AUX1[1])));
  std::vector<int> order = OUTCOMEORDER(state, AUX1[1], AUX1[2], probability);
  if (order.empty()) stop(MSG_OUTCOMECOUNT, about(GETNAME(state, state.sets.ATTRNAMES, AUX1[1])));
  state.stoch.SPDISTS.push_back(
      {DIST_ATTRIBUTES, "", {}, count, width, AUX1[1], AUX1[2], probability, std::move(order)});
  const int number = newInstance("", int(state.stoch.SPDISTS.size()));
  for (int member = 0; member < width; ++member) bind(random[member], number);
}

// @SPCORRPEARSON and its kin: two random variables and a coefficient.
void MACHINE::correlation(int method) {
  int& used = state.stoch.SPCORRMETHOD;
  if (used != 0 && used != method) stop(MSG_MIXEDCORRELATION);
  const int first = variableArgument(1), second = variableArgument(2);
  const double value = numberArgument(3);
  auto contradicts = [&](const SPCORRELATION& other) {
    return std::minmax(other.first, other.second) == std::minmax(first, second) && other.value != value;
  };
  const auto& others = state.stoch.SPCORRLIST;
  if (!(std::fabs(value) <= 1) || first == second || std::any_of(others.begin(), others.end(), contradicts)) {
    ERRCTX context = about(value);
    context.args[1] = first;
    context.args[2] = second;
    stop(MSG_CORRELATION, std::move(context));
  }
  used = method;
  state.stoch.SPCORRLIST.push_back({first, second, value});
}

// @SPSAMPSIZE: a stage and the size of its sample.
void MACHINE::sampleSize() {
  const int stage = stageArgument(1, 1, MSG_SAMPLESIZEUSE);
  const double size = numberArgument(2, MSG_SAMPLESIZEUSE);
  if (!ISWHOLE(size) || size < 0.5 || size >= HUGECOUNT) stop(MSG_SAMPLESIZEUSE);
  makeStages(stage);
  state.stoch.SPSAMPSIZES[stage] = int(std::lround(size));
}

// @SPCHANCE declares a set: its name, a relation, the probability with which its rows have to hold, and
// perhaps the weight of that probability in the objective. With a name and a row it puts the row into a set.
void MACHINE::chanceSet() {
  const std::string name = labelArgument(1, MSG_CHANCEUSE);
  auto& sets = state.stoch.CCPSETS;
  const int number = FINDNAMED(sets, name);
  if (SP == 2) {
    if (number == 0) stop(MSG_UNKNOWNCHANCESET);
    return noteRow(2, ROWNOTE::CHANCE, number, MSG_CHANCEUSE);
  }
  if (TAG[2] != TAG_TEXT) stop(MSG_CHANCEUSE);
  const std::string& relation = text(2);
  const char sense = relation == "<=" || relation == "<"   ? 'L'
                     : relation == ">=" || relation == ">" ? 'G'
                     : relation == "="                     ? 'E'
                                                           : 0;
  const double probability = numberArgument(3, MSG_CHANCEUSE);
  const double weight = SP > 3 ? numberArgument(4, MSG_CHANCEUSE) : 0;
  if (sense == 0 || !(probability >= 0 && probability <= 1)) stop(MSG_CHANCEUSE);
  if (number > 0) stop(MSG_CHANCESETTWICE);
  makeStages(0);
  sets.push_back({name, sense, probability, weight});
}
