/*
 * Checks that sealing a model and opening it again restores text and password, that cut or wrongly
 * keyed data is refused, and that saving a hidden model makes a key file once and then reuses it.
 * The cipher tests work on strings with a fixed key. The last test goes through an engine and real
 * files in a temporary folder.
 */
#include "engine/session/hidden_model.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <cstdlib>
#include <filesystem>

#include "engine/core/files.h"
#include "engine/session/model_cipher.h"
#include "engine/session/model_text.h"
#include "tests/support/engine.h"

namespace {

const std::string KEY(HIDEKEYLENGTH, 'k');

TEST(HiddenModel, TheCipherGivesBackEveryTextAndPassword) {
  std::string text, password;
  for (int length = 1; length <= 200; ++length) {
    // Text lengths start at a lone line end; the password's length stays between 1 and
    // HIDEKEYLENGTH.
    const std::string given = std::string(length - 1, 'x') + '\n', lock(1 + length % HIDEKEYLENGTH, 'p');
    const std::string sealed = ENCIPHERMODEL(given, lock, KEY);
    ASSERT_TRUE(DECIPHERMODEL(sealed, KEY, text, password)) << length;
    EXPECT_EQ(text, given);
    EXPECT_EQ(password, lock);
  }
}

TEST(HiddenModel, WhatWasCutOrSealedWithAnotherKeyDoesNotOpen) {
  const std::string sealed = ENCIPHERMODEL("MIN = X;\nX >= 3;", "secret", KEY);
  std::string text = "old", password = "word", other = KEY;
  other.back()++;
  EXPECT_FALSE(DECIPHERMODEL(sealed, other, text, password));
  // Takes each shorter beginning, from the empty string to one byte less than the whole.
  for (size_t length = 0; length < sealed.size(); ++length)
    EXPECT_FALSE(DECIPHERMODEL(sealed.substr(0, length), KEY, text, password)) << length;
  // A refused opening must leave both results as they were.
  EXPECT_EQ(text, "old");
  EXPECT_EQ(password, "word");
}

TEST(HiddenModel, AKeyIsMadeOnceForItsOwnerAlone) {
  const std::string folder = testing::TempDir() + "hide_key_" + std::to_string(getpid()),
                    path = folder + "/talmo/hide.key";
  std::filesystem::remove_all(folder);
  // The environment is settled before the engine starts, so that the key belongs in the test's
  // folder and not in the user's own.
  unsetenv("TALMO_15_HIDE_KEY_FILE");
  setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
  Engine engine;
  need(LOADMODEL(engine.state, std::string(64, 'X')));
  engine.state.text.MODELHIDDEN = 2;
  engine.state.text.HIDEPWD = "secret";
  auto save = [&] {
    int unit = FOPENC(engine.state, folder + "/model", FILE_WRITE);
    const int error = HMODEL2(engine.state, unit);
    EXPECT_TRUE(FCLOSEC(engine.state, unit));
    return error;
  };
  // Only the outer folder is made here; the one for the key must come from the save.
  std::filesystem::create_directory(folder);
  ASSERT_EQ(save(), 0);
  struct stat key;
  ASSERT_EQ(stat(path.c_str(), &key), 0);
  EXPECT_EQ(key.st_mode & 0777, 0600u);
  const auto made = std::filesystem::last_write_time(path);
  ASSERT_EQ(save(), 0);
  // An unchanged time shows that the second save read the key instead of writing it anew.
  EXPECT_EQ(std::filesystem::last_write_time(path), made);
  // The key must be alone in its folder, with no temporary file left beside it.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder + "/talmo"), {}), 1);
  std::filesystem::remove_all(folder);
}

} // namespace
