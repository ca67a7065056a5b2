// Hidden models: their text is shown nowhere, and files hold it enciphered. They can be solved as any other.
#pragma once

#include <string_view>

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// HIDE: hides the model under a password, or shows it again.
void HIDEMODEL(ENGINESTATE& state);
// HMODEL and HEXT: reads an enciphered text up to the line END, as a new model or behind the hidden one held.
void HIDDENENTRY(ENGINESTATE& state, bool extend);
// The same for the text of a whole file; false when it is none that HMODEL2 has written. What was compiled of
// the same model stays; after an error no model is held.
[[nodiscard]] bool TAKEHIDDENMODEL(ENGINESTATE& state, std::string_view text);
// Writes the model as HMODEL reads it. After a failure nothing was written.
FAILURE HMODEL2(ENGINESTATE& state, int unit);
