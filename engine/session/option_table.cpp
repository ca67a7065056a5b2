/*
 * Expands the option list into numbered rows, each macro fixing a row's kind and pairing its name
 * with the field of that name.
 */
#include "engine/session/option_table.h"

namespace {
constexpr bool REGENERATES = true, KEEPS = false;
}

const OPTION OPTIONTABLE[NOPTIONS + 1] = {
    {"", {}, OPTION_INTEGER, 0, 0, 0, false, ""},
#define WHOLE(NAME, ...) {#NAME, &USEROPTIONS::NAME, OPTION_INTEGER, __VA_ARGS__},
#define REAL(NAME, ...) {#NAME, &USEROPTIONS::NAME, OPTION_REAL, __VA_ARGS__},
#define NONE(NAME, ...) {#NAME, &USEROPTIONS::NAME, OPTION_HURDLE, __VA_ARGS__},
#include "engine/core/option_state.h"
#include "engine/core/options.inc"
};
