// From a stochastic model to its scenarios.
#pragma once

#include "platform/persa/model.h"

namespace persa {

// Finds the stages of columns and rows that were given none (-1). ERR_STAGEEMPTY when a stage between the
// first and the last has no column.
int findStages(MODEL& model);

// Makes the scenario tree from tables, distributions and sample sizes. ERR_FEWSAMPLES; ERR_NOSAMPLING when it
// holds every outcome; ERR_VALUE when a parameter has no distribution.
int growTree(MODEL& model);

// The number below which a parameter lies with a probability between 0 and 1; not-a-number where the
// distribution's arguments are out of range.
double quantile(const DISTRIBUTED& one, double probability);

// Whether samples can have these correlations: of parameters of one stage, each with an outcome of its own,
// and none contradicts the others.
bool canCorrelate(const STOCHASTIC& data, int kind, const std::vector<CORRELATION>& correlations);

// Ends work that would take more memory than the machine has.
void expectMemory(double bytes);

} // namespace persa
