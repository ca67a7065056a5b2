// Text with numbers in it, as printf writes it, but with a decimal point in every locale: a program around
// the engine may have chosen one with a comma. Nothing else in the engine formats numbers by the locale.
#pragma once

#include <string>

[[gnu::format(printf, 1, 2)]] std::string FORMATTED(const char* format, ...);
