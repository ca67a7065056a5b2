/*
 * Seals a text into hexadecimal digits and opens it again. The text is padded and enciphered under
 * the password; the password, filled up to HIDEKEYLENGTH bytes and enciphered under the key, is
 * put inside it, and the whole is padded, diffused and enciphered under the key. Opening takes the
 * same steps backwards, so a change on one side needs its counterpart on the other.
 */
#include "engine/session/model_cipher.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <random>

namespace {

constexpr int BLOCKLENGTH = 8, ROUNDS = 16, SUBKEYS = ROUNDS + 2, BOXES = 4, BOXSIZE = 256;
constexpr char DIGITS[] = "0123456789ABCDEF";

// The tables that every key starts from. They are no secret, but whoever changes them can't read the models
// any more that were sealed before.
constexpr auto HIDEINIT = [] {
  std::array<uint32_t, SUBKEYS + BOXES * BOXSIZE> words{};
  uint64_t state = 15;
  for (uint32_t& word : words) {
    uint64_t mixed = state += 0x9E3779B97F4A7C15;
    mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
    mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
    word = uint32_t((mixed ^ (mixed >> 31)) >> 32);
  }
  return words;
}();

// A Feistel cipher over blocks of 64 bits, whose tables depend on the key.
class CIPHER {
public:
  explicit CIPHER(std::string_view key) {
    std::copy_n(HIDEINIT.begin(), SUBKEYS, subkeys);
    std::copy_n(HIDEINIT.begin() + SUBKEYS, BOXES * BOXSIZE, &boxes[0][0]);
    size_t next = 0;
    // The key is used in a circle, four bytes to a subkey: the 18 subkeys take 72 bytes, so a key
    // of 56 gives its first 16 twice. It must not be empty, since its length is the divisor.
    for (uint32_t& subkey : subkeys) {
      uint32_t word = 0;
      for (int i = 0; i < 4; ++i) word = word << 8 | static_cast<unsigned char>(key[next++ % key.size()]);
      subkey ^= word;
    }
    uint32_t left = 0, right = 0;
    auto fill = [&](uint32_t* words, int count) {
      for (int i = 0; i < count; i += 2) {
        encipher(left, right);
        words[i] = left;
        words[i + 1] = right;
      }
    };
    // Each pair of words is the cipher's output for the pair before, made with the tables as
    // replaced so far. A change in the order of filling would give other tables for the same key.
    fill(subkeys, SUBKEYS);
    fill(&boxes[0][0], BOXES * BOXSIZE);
  }

  // Each block is combined with the enciphered one before it. The length is a multiple of 8.
  void seal(std::string& text) const { chain(text, true); }
  void open(std::string& text) const { chain(text, false); }

private:
  uint32_t mix(uint32_t x) const {
    return ((boxes[0][x >> 24] + boxes[1][x >> 16 & 255]) ^ boxes[2][x >> 8 & 255]) + boxes[3][x & 255];
  }
  void encipher(uint32_t& left, uint32_t& right) const {
    for (int i = 0; i < ROUNDS; ++i) {
      left ^= subkeys[i];
      right ^= mix(left);
      std::swap(left, right);
    }
    std::swap(left, right);
    right ^= subkeys[ROUNDS];
    left ^= subkeys[ROUNDS + 1];
  }
  // Sealing and opening both XOR the text with enciphered blocks, so encipher needs no inverse.
  // What goes on to the next block is the sealed byte in both directions: the result when sealing,
  // the given one when opening.
  void chain(std::string& text, bool sealing) const {
    uint32_t half[2] = {0, 0};
    for (size_t at = 0; at < text.size(); at += BLOCKLENGTH) {
      encipher(half[0], half[1]);
      uint32_t before[2] = {0, 0};
      for (int i = 0; i < BLOCKLENGTH; ++i) {
        const unsigned char given = text[at + i];
        const unsigned char result = given ^ static_cast<unsigned char>(half[i / 4] >> (24 - 8 * (i % 4)));
        text[at + i] = char(result);
        before[i / 4] = before[i / 4] << 8 | (sealing ? result : given);
      }
      half[0] = before[0];
      half[1] = before[1];
    }
  }

  uint32_t subkeys[SUBKEYS], boxes[BOXES][BOXSIZE];
};

std::string randomBytes(size_t count) {
  std::random_device source;
  std::string bytes;
  while (bytes.size() < count) bytes += char(1 + source() % 255); // a zero ends them
  return bytes;
}

// Random bytes and a zero in front make the length a multiple of 8.
std::string padded(std::string_view text) {
  // 13 bytes get 2 random ones and the zero, 16 in all; 16 bytes get 7 and the zero, which makes
  // 24.
  std::string result = randomBytes(BLOCKLENGTH - 1 - text.size() % BLOCKLENGTH);
  result += '\0';
  result += text;
  return result;
}

[[nodiscard]] bool removePadding(std::string& text) {
  const size_t zero = text.find('\0');
  // At most 7 random bytes stand in front, so a zero further on, or none at all, means that this
  // is no padded text.
  if (zero >= BLOCKLENGTH) return false;
  text.erase(0, zero + 1);
  return true;
}

// Makes every byte depend on all others.
void diffuse(std::string& bytes) {
  for (size_t i = 1; i < bytes.size(); ++i) bytes[i] = char(bytes[i] + bytes[i - 1]);
  for (size_t i = bytes.size() - 1; i > 0; --i) bytes[i - 1] = char(bytes[i - 1] + bytes[i]);
}
void gather(std::string& bytes) {
  // Undoes the two passes of diffuse, the last one first, each in the opposite direction.
  for (size_t i = 1; i < bytes.size(); ++i) bytes[i - 1] = char(bytes[i - 1] - bytes[i]);
  for (size_t i = bytes.size() - 1; i > 0; --i) bytes[i] = char(bytes[i] - bytes[i - 1]);
}

bool isText(std::string_view text) {
  return std::all_of(text.begin(), text.end(),
                     [](unsigned char c) { return (c >= ' ' && c != 127) || c == '\n'; });
}

} // namespace

std::string ENCIPHERMODEL(std::string_view text, std::string_view password, std::string_view key) {
  std::string sealed = padded(text);
  CIPHER(password).seal(sealed);
  std::string lock(password);
  // A password of the full 56 bytes gets no zero; a longer one must not come here, as the count
  // below would wrap.
  if (lock.size() < HIDEKEYLENGTH) lock += '\0';
  lock += randomBytes(HIDEKEYLENGTH - lock.size());
  const CIPHER outer(key);
  outer.seal(lock);

  // The password stands somewhere within the text; the last four bytes tell where.
  const double share =
      (256 * static_cast<unsigned char>(sealed[0]) + static_cast<unsigned char>(lock[0])) / 65535.0;
  // The share lies between 0 and 1, so place + 1 is at most the length of the text. With 24 bytes
  // and first bytes of 128 and 0, the place is 11 and the lock goes in at 12.
  const uint32_t place = uint32_t(share * double(sealed.size() - 1));
  sealed.insert(place + 1, lock);
  for (int i = 0; i < 4; ++i) sealed += char(place >> (8 * i));

  sealed = padded(sealed);
  diffuse(sealed);
  outer.seal(sealed);
  std::string digits;
  digits.reserve(2 * sealed.size());
  for (unsigned char byte : sealed) {
    digits += DIGITS[byte >> 4];
    digits += DIGITS[byte & 15];
  }
  return digits;
}

bool DECIPHERMODEL(std::string_view sealed, std::string_view key, std::string& text, std::string& password) {
  if (sealed.empty() || sealed.size() % (2 * BLOCKLENGTH) != 0 ||
      sealed.find_first_not_of(DIGITS) != sealed.npos)
    return false;
  std::string bytes;
  bytes.reserve(sealed.size() / 2);
  auto digit = [&](size_t i) { return sealed[i] <= '9' ? sealed[i] - '0' : sealed[i] - 'A' + 10; };
  for (size_t i = 0; i < sealed.size(); i += 2) bytes += char(16 * digit(i) + digit(i + 1));
  const CIPHER outer(key);
  outer.open(bytes);
  gather(bytes);
  if (!removePadding(bytes) || bytes.size() < BLOCKLENGTH + HIDEKEYLENGTH + 4) return false;

  const size_t length = bytes.size() - 4;
  size_t place = 0;
  for (size_t i = 0; i < 4; ++i) place |= size_t(static_cast<unsigned char>(bytes[length + i])) << (8 * i);
  if (place + 1 + HIDEKEYLENGTH > length) return false;
  std::string lock = bytes.substr(place + 1, HIDEKEYLENGTH);
  outer.open(lock);
  lock.resize(std::min(lock.find('\0'), lock.size()));
  bytes.resize(length);
  bytes.erase(place + 1, HIDEKEYLENGTH);
  // An empty password can't be a key for CIPHER, which divides by its length.
  if (lock.empty() || bytes.size() % BLOCKLENGTH != 0) return false;
  CIPHER(lock).open(bytes);
  // There is no checksum: a wrong key shows in the padding, the lengths or characters that isText
  // refuses. `text` and `password` are set only after all these tests.
  if (!removePadding(bytes) || !isText(bytes)) return false;
  text = std::move(bytes);
  password = std::move(lock);
  return true;
}
