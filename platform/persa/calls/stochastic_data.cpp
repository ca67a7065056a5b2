// What callers load to make a model stochastic, and read back.
#include "platform/numerics/distributions.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <cmath>

using namespace persa;

namespace {

// For functions that need a stochastic model ...
template <class BODY>
int readingStochastic(int handle, BODY body) {
  return reading(handle, [&](MODEL& model) -> int {
    // A model has 0 stages until QSsetNumStages makes it stochastic.
    return model.stochastic.stages ? body(model, model.stochastic) : int(ERR_NOTNOW);
  });
}

// ... and for those that change it: the scenarios are then others.
template <class BODY>
int changingStochastic(int handle, BODY body) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.stochastic.stages) return ERR_NOTNOW;
    // The tree is dropped before the body runs, so it is gone even if the new data are refused.
    // QSloadSampleSizes grows another.
    model.stochastic.tree = SCENARIOTREE();
    return body(model, model.stochastic);
  });
}

[[nodiscard]] int takeStages(const int* stage, int count, int stages, std::vector<int>& to) {
  if (!stage) return ERR_VALUE;
  // The whole list is checked before any of it is stored, so a wrong entry leaves the earlier
  // stages in place. An entry of -1 is accepted and means that no stage is given; stages count
  // from 0.
  if (std::any_of(stage, stage + count, [&](int one) { return one < -1 || one >= stages; })) return ERR_INDEX;
  to.assign(stage, stage + count);
  return 0;
}

} // namespace

int QSsetNumStages(int handle, int stages) {
  return changing(handle, [&](MODEL& model) -> int {
    if (stages < 1) return ERR_VALUE;
    if (model.result.status == STATUS_NOTLOADED) return ERR_NOTNOW;
    // Starting from empty data discards all stochastic data loaded before, so this call must come
    // first. It also needs a loaded model, whose numbers of columns and rows set the lengths of
    // the lists.
    STOCHASTIC data;
    data.stages = stages;
    data.columnStage.assign(model.problem.columns(), -1);
    data.rowStage.assign(model.problem.rows(), -1);
    model.stochastic = std::move(data);
    return 0;
  });
}

int QSloadVariableStages(int handle, const int* stage) {
  return changingStochastic(handle, [&](MODEL& model, STOCHASTIC& data) {
    // The caller's array must have an entry for each column, as no length is passed that could be
    // checked.
    return takeStages(stage, model.problem.columns(), data.stages, data.columnStage);
  });
}

int QSloadConstraintStages(int handle, const int* stage) {
  return changingStochastic(handle, [&](MODEL& model, STOCHASTIC& data) {
    // As with the columns, one entry for each row is read.
    return takeStages(stage, model.problem.rows(), data.stages, data.rowStage);
  });
}

int QSgetVariableStages(int handle, int* stage) {
  return readingStochastic(handle, [&](MODEL&, STOCHASTIC& data) {
    copyOut(data.columnStage, stage);
    return 0;
  });
}

int QSgetConstraintStages(int handle, int* stage) {
  return readingStochastic(handle, [&](MODEL&, STOCHASTIC& data) {
    copyOut(data.rowStage, stage);
    return 0;
  });
}

int QSloadStocParData(int handle, const int* stage, const double* value) {
  return changingStochastic(handle, [&](MODEL& model, STOCHASTIC& data) -> int {
    if (!stage) return ERR_VALUE;
    // The list has no length but ends with a negative stage: with 3 stages, 1, 1, 2, -1 gives
    // three parameters.
    int count = 0;
    // With several stages nothing random is known in the first one.
    for (const int least = data.stages > 1; stage[count] >= 0; ++count)
      if (stage[count] < least || stage[count] >= data.stages) return ERR_INDEX;
    // Each parameter that the model uses needs a stage; there may be more than those.
    if (count < model.problem.parameters) return ERR_INDEX;
    data.parameterStage.assign(stage, stage + count);
    data.parameterValue.assign(count, 0);
    data.isDistributed.assign(count, false);
    // Values are optional and are 0 if none are given.
    if (value) std::copy_n(value, count, data.parameterValue.begin());
    // The stages of the parameters are known now, which findStages needs for the rest of the
    // model.
    return findStages(model);
  });
}

int QSgetStocParData(int handle, int* stage, double* value) {
  return readingStochastic(handle, [&](MODEL&, STOCHASTIC& data) {
    copyOut(data.parameterStage, stage);
    copyOut(data.parameterValue, value);
    return 0;
  });
}

int QSaddDiscreteBlocks(int handle, int stage, int outcomes, const double* probability, const int* begin,
                        const int*, const int*, const int* parameter, const double* value, int) {
  return changingStochastic(handle, [&](MODEL&, STOCHASTIC& data) -> int {
    if (outcomes < 1 || !probability || !begin || !parameter || !value) return ERR_VALUE;
    // All is collected in a table of its own and joins the data only when each check has passed.
    OUTCOMETABLE table{stage, {}, {probability, probability + outcomes}, {}};
    double sum = 0;
    for (double one : table.probability) {
      // Written this way, the test refuses NAN as well as negative numbers.
      if (!(one >= 0)) return ERR_VALUE;
      sum += one;
    }
    // Rounded probabilities are accepted: three times 0.333333 is 0.999999, which is near enough,
    // but three times 0.333 is 0.999 and is refused.
    if (!(std::abs(sum - 1) <= 1e-5)) return ERR_VALUE;

    // The list of parameters ends with -1. Each outcome names the same ones in the same order.
    int words = begin[0], width = 0;
    while (parameter[words] >= 0) ++words;
    // The width is the number of parameters in one outcome. With two outcomes, begin 0, 2 and
    // parameters 4, 5, 4, 5, -1, words is 4 and the width 2. A single outcome reaches to the end
    // of the list.
    width = (outcomes > 1 ? begin[1] : words) - begin[0];
    if (width < 1) return ERR_VALUE;
    for (int outcome = 0; outcome < outcomes; ++outcome) {
      const int first = begin[outcome], end = outcome + 1 < outcomes ? begin[outcome + 1] : words;
      if (first < 0 || end - first != width ||
          !std::equal(parameter + first, parameter + end, parameter + begin[0]) ||
          !std::all_of(value + first, value + end, [](double one) { return std::isfinite(one); }))
        return ERR_VALUE;
      // The values lie outcome after outcome, so that of the parameter at place k in an outcome is
      // at outcome * width + k.
      table.value.insert(table.value.end(), value + first, value + end);
    }
    // Marks are set in a copy, so an error halfway leaves the data unchanged. Marking at once also
    // finds a parameter that is named twice in the block.
    std::vector<bool> isDistributed = data.isDistributed;
    for (int k = begin[0]; k < begin[0] + width; ++k) {
      if (parameter[k] >= data.parameters()) return ERR_INDEX;
      // A block belongs to one stage, so its parameters must too, and a parameter can have only
      // one distribution, be it from a table or a formula.
      if (data.parameterStage[parameter[k]] != stage || isDistributed[parameter[k]]) return ERR_VALUE;
      isDistributed[parameter[k]] = true;
      table.parameter.push_back(parameter[k]);
    }
    data.tables.push_back(std::move(table));
    data.isDistributed = std::move(isDistributed);
    return 0;
  });
}

int QSaddParamDistIndep(int handle, int, int, int parameter, int distribution, int count, const double* value,
                        int) {
  return changingStochastic(handle, [&](MODEL&, STOCHASTIC& data) -> int {
    if (parameter < 0 || parameter >= data.parameters()) return ERR_INDEX;
    // The count must be exactly what the distribution takes. DISTPARAMCOUNT is negative for an
    // unknown one, which no accepted count can equal.
    if (count < 1 || count != DISTPARAMCOUNT(distribution) || !value || data.isDistributed[parameter])
      return ERR_VALUE;
    DISTRIBUTED one{parameter, distribution, {}};
    std::copy_n(value, count, one.argument);
    // Whether the arguments make sense is tested by asking for the median: if they don't, it is
    // NAN.
    if (std::isnan(quantile(one, 0.5))) return ERR_VALUE;
    data.distributed.push_back(one);
    data.isDistributed[parameter] = true;
    return 0;
  });
}

int QSloadCorrelationMatrix(int handle, int size, int type, int count, const int* first, const int* second,
                            const double* value) {
  return changingStochastic(handle, [&](MODEL&, STOCHASTIC& data) -> int {
    if (type < CORRELATION_PEARSON || type > CORRELATION_SPEARMAN || count < 0 ||
        (count > 0 && (!first || !second || !value)))
      return ERR_VALUE;
    std::vector<CORRELATION> correlations;
    for (int k = 0; k < count; ++k) {
      // Both numbers must lie within the size that the caller named and within the parameters that
      // exist, whichever is smaller.
      if (std::min(first[k], second[k]) < 0 ||
          std::max(first[k], second[k]) >= std::min(size, data.parameters()))
        return ERR_INDEX;
      // A parameter's correlation with itself may be listed but must be exactly 1. Others must lie
      // from -1 to 1, and the negated test refuses NAN too.
      if (first[k] == second[k] ? value[k] != 1 : !(std::abs(value[k]) <= 1)) return ERR_VALUE;
      correlations.push_back({first[k], second[k], value[k]});
    }
    // The matrix as a whole must be possible, which single entries can't show. The earlier
    // correlations stay if it isn't.
    if (!canCorrelate(data, type, correlations)) return ERR_CORRELATION;
    data.correlationKind = type;
    data.correlations = std::move(correlations);
    return 0;
  });
}

int QSgetCorrelationMatrix(int handle, int sampled, int type, int* count, int* first, int* second,
                           double* value) {
  return readingStochastic(handle, [&](MODEL&, STOCHASTIC& data) -> int {
    // Only the correlations that were loaded can be read, not those of a sample. A type of -1
    // accepts whichever kind they are.
    if (sampled || (type != -1 && type != data.correlationKind)) return ERR_VALUE;
    // The count is given even without arrays, so callers can ask for it first to know how long
    // these must be.
    give(count, int(data.correlations.size()));
    for (size_t k = 0; k < data.correlations.size(); ++k) {
      if (first) first[k] = data.correlations[k].first;
      if (second) second[k] = data.correlations[k].second;
      if (value) value[k] = data.correlations[k].value;
    }
    return 0;
  });
}

int QSaddChanceConstraint(int handle, int sense, int count, const int* row, double probability,
                          double weight) {
  return changingStochastic(handle, [&](MODEL& model, STOCHASTIC& data) -> int {
    // Chance constraints are only for models with a single stage.
    if (data.stages > 1) return ERR_NOTNOW;
    if ((sense != 'L' && sense != 'E' && sense != 'G') || count < 1 || !row ||
        !(probability >= 0 && probability <= 1) || !std::isfinite(weight))
      return ERR_VALUE;
    CHANCESET set{char(sense), {row, row + count}, probability, weight};
    // A row can be in one set at most. The rows of earlier sets are marked first, and those of the
    // new one as they are read, so a row listed twice in it is refused as well.
    std::vector<bool> isTaken(model.problem.rows());
    for (const CHANCESET& other : data.chanceSets)
      for (int i : other.row) isTaken[i] = true;
    for (int i : set.row) {
      // This must come before the marks are read, as the row is their index.
      if (i < 0 || i >= model.problem.rows()) return ERR_INDEX;
      if (isTaken[i]) return ERR_VALUE;
      isTaken[i] = true;
    }
    data.chanceSets.push_back(std::move(set));
    return 0;
  });
}

int QSgetChanceConstraint(int handle, int set, int* sense, int* count, int* row, double* probability,
                          double* weight) {
  return readingStochastic(handle, [&](MODEL&, STOCHASTIC& data) -> int {
    if (set < 0 || set >= int(data.chanceSets.size())) return ERR_INDEX;
    const CHANCESET& found = data.chanceSets[set];
    give(sense, int(found.sense));
    // As with the correlations, a call without the array of rows gives the length it needs.
    give(count, int(found.row.size()));
    copyOut(found.row, row);
    give(probability, found.probability);
    give(weight, found.weight);
    return 0;
  });
}

int QSloadSampleSizes(int handle, const int* size) {
  return changingStochastic(handle, [&](MODEL& model, STOCHASTIC& data) -> int {
    if (!size) return ERR_VALUE;
    data.sampleSize.clear();
    // The list ends after the last stage or at the first negative size, so later stages may be
    // left out.
    for (int stage = 0; stage < data.stages && size[stage] >= 0; ++stage)
      data.sampleSize.push_back(size[stage]);
    // Who doesn't know the 0 gives the standard size to stages that have none of their own.
    std::vector<int>& given = data.sampleSize;
    // A size of 0 asks for the standard one. If the list has no 0, sizes equal to the standard are
    // turned into it: with a standard of 30, 30, 5 becomes 0, 5, while 0, 30 stays, as its caller
    // knows the difference.
    if (std::find(given.begin(), given.end(), 0) == given.end())
      std::replace(given.begin(), given.end(), model.parameters.whole(PAR_SAMPLESIZE), 0);
    // The old tree was dropped on the way in, so the new one is grown at once, and its error, if
    // any, is that of this call.
    return growTree(model);
  });
}
