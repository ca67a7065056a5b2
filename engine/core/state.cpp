/*
 * Allocates and deletes the options here, where OPTIONSTATE is complete.
 */
#include "engine/core/state.h"

#include "engine/core/option_state.h"

ENGINESTATE::ENGINESTATE() : options(*new OPTIONSTATE) {}
ENGINESTATE::~ENGINESTATE() {
  delete &options;
}
