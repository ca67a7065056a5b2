// Ctrl-C stops the engine's work instead of the program.
#pragma once

void LISTENTOINTERRUPTS();
