/*
 * Formats in the "C" locale of the calling thread alone, first into 60 characters, then, if
 * needed, once more at the exact length.
 */
#include "platform/numerics/formatted.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

#include <locale.h>

std::string FORMATTED(const char* format, ...) {
  static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
  const locale_t chosen = uselocale(plain); // on this thread alone
  std::string text(60, '\0');
  for (int length = 0;;) {
    va_list values;
    // Reading uses the arguments up, so each try starts them anew.
    va_start(values, format);
    length = std::max(0, std::vsnprintf(text.data(), text.size() + 1, format, values));
    va_end(values);
    const bool fits = length <= int(text.size());
    text.resize(length);
    if (fits) break;
  }
  uselocale(chosen);
  return text;
}
