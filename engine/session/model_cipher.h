// The cipher that seals the text of a hidden model. The text is enciphered under the user's password, and the
// password under the key of the installation, so that this key alone opens the text again.
#pragma once

#include <string>
#include <string_view>

inline constexpr int HIDEKEYLENGTH = 56; // bytes of the key; the longest password

// Digits 0 to 9 and A to F, as many as a multiple of 16.
std::string ENCIPHERMODEL(std::string_view text, std::string_view password, std::string_view key);
// false: not such a text, or one that was sealed with another key.
[[nodiscard]] bool DECIPHERMODEL(std::string_view sealed, std::string_view key, std::string& text,
                                 std::string& password);
