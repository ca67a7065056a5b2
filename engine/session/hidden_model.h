// Hidden models: their text is shown nowhere, and files hold it enciphered. They can be solved as any other.
#pragma once

#include "engine/core/state.h"

// HIDE: hides the model under a password, or shows it again.
void HIDEMODEL(WORKSPACE& work, ENGINESTATE& state);
// HMODEL and HEXT: reads an enciphered text up to the line END, as a new model or behind the hidden one held.
void HIDDENENTRY(WORKSPACE& work, ENGINESTATE& state, bool extend);
// Writes the model as HMODEL reads it. 0, or the number of the message that tells why nothing was written.
int HMODEL2(WORKSPACE& work, ENGINESTATE& state, int unit);
