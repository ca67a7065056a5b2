/*
 * Hides a model under a password and converts it to and from its enciphered form. The cipher takes
 * two secrets: a key from a file of the installation and the user's password, which is sealed with
 * the text and comes back with it, so reading a file asks for none. HMODEL2 writes the form;
 * HIDDENENTRY and TAKEHIDDENMODEL read it through decipher and then replace or extend the model.
 * MODELHIDDEN and HIDEPWD carry the hidden state between the commands.
 */
#include "engine/session/hidden_model.h"

#include <sys/random.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/core/files.h"
#include "engine/core/model_arrays.h"
#include "engine/core/text_scanners.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/model_cipher.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"
#include "engine/session/syntax_mode.h"

namespace {

std::string readKey(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::string key(HIDEKEYLENGTH, '\0');
  // A file shorter than HIDEKEYLENGTH gives an empty key, which findKey treats as unreadable; what
  // a longer one holds beyond that length is ignored.
  return file.read(key.data(), HIDEKEYLENGTH) ? key : std::string();
}

// A key of the installation's own, readable by its owner alone. Another program may make it at the same time:
// the first one's counts.
void makeKey(const std::string& path) {
  std::string key(HIDEKEYLENGTH, '\0');
  if (getrandom(key.data(), key.size(), 0) != HIDEKEYLENGTH) return;
  std::error_code failed;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), failed);
  std::string draft = path + "XXXXXX";
  // mkstemp puts a unique ending in place of the six X and creates the file with access for its
  // owner only.
  const int file = mkstemp(draft.data());
  if (file < 0) return;
  // The bytes are forced to disk before the key gets its final name, so a reader of that name
  // doesn't meet half a key.
  const bool written = write(file, key.data(), key.size()) == HIDEKEYLENGTH && fsync(file) == 0;
  // link fails if the path exists, where rename would replace it. The loser's draft is removed
  // below, and findKey then reads the winner's key.
  if (close(file) == 0 && written) link(draft.c_str(), path.c_str());
  unlink(draft.c_str());
}

// MODELHIDEKEY, with which the password is sealed. false: the file with it can't be read, and ERRMSH 7 names
// it.
[[nodiscard]] bool findKey(ENGINESTATE& state, std::string& key) {
  std::string path;
  // A file named this way is only read; no key is made for it when it is missing.
  if (const char* named = std::getenv("TALMO_15_HIDE_KEY_FILE")) {
    path = named;
  } else {
    const char *folder = std::getenv("XDG_CONFIG_HOME"), *home = std::getenv("HOME");
    path = folder && *folder ? folder : std::string(home ? home : "") + "/.config";
    path += "/talmo/hide.key";
    // A key that exists is kept, since texts sealed with it can't be opened with another.
    if (!FILEEXISTS(path)) makeKey(path);
  }
  key = readKey(path);
  state.errors.MSGBUF = path;
  return !key.empty();
}
[[nodiscard]] bool askPassword(ENGINESTATE& state, std::string_view question, std::string& password) {
  for (;;) {
    password = READPASSWORD(state, question);
    if (password.empty()) ERRMSH(state, MSG_DISREGARDED);
    // An empty password is within the limit as well, so it leaves the loop here, as false, after
    // its message.
    if (password.size() <= HIDEKEYLENGTH) return !password.empty();
    state.errors.ERRARG[1] = HIDEKEYLENGTH;
    ERRMSH(state, MSG_LONGPASSWORD);
  }
}

void hide(ENGINESTATE& state, const std::string& password) {
  state.text.MODELHIDDEN = 2;
  state.text.HIDEPWD = password;
  state.io.TRACELEVEL = 0; // a trace shows much of the model
}

// A file begins with the first; the second behind it tells that the text is in plain LP syntax.
constexpr std::string_view FIRSTWORD = "HMODEL2", LPMARK = " LP";

// false: reported.
[[nodiscard]] bool decipher(ENGINESTATE& state, std::string sealed, std::string& text,
                            std::string& password) {
  // Blanks carry nothing in the enciphered text, so those that came with its lines are dropped
  // first.
  std::erase(sealed, ' ');
  std::string key;
  if (!findKey(state, key)) return ERRMSH(state, MSG_NOFILE), false;
  if (!DECIPHERMODEL(sealed, key, text, password)) return ERRMSH(state, MSG_NOTSEALED), false;
  return true;
}

void take(ENGINESTATE& state, const TEXTLINES& lines, const std::string& password, bool lpsyntax) {
  // What was derived from the former text goes before the text is replaced.
  RLSCOMPANDGEN(state);
  if (!SETMODELLINES(state, lines)) return ERRMSH(state, MSG_NOMEMORY);
  hide(state, password);
  SETSYNTAXMODE(state, lpsyntax);
  NULLNAME();
}

void extendHidden(ENGINESTATE& state, const TEXTLINES& lines, const std::string& password) {
  // There is one HIDEPWD for the whole text, so a part sealed under another password can't be
  // joined to it.
  if (password != state.text.HIDEPWD) return ERRMSH(state, MSG_OTHERPASSWORD);
  if (!SETMODELLINES(state, EXTENDED(MODELLINES(state), lines))) return ERRMSH(state, MSG_NOMEMORY);
  hide(state, password);
}

} // namespace

void HIDEMODEL(ENGINESTATE& state) {
  std::string password, again;
  if (!askPassword(state, "Password? ", password)) return;
  if (state.text.MODELHIDDEN > 0) {
    if (password != state.text.HIDEPWD) return ERRMSH(state, MSG_WRONGPASSWORD);
    SHOWMODEL(state);
    return WRITEAPART(state, state.io.OUTFILE, " Model is no longer hidden.");
  }
  // Asked twice only when hiding: a mistyped password could not be repeated to show the model
  // again.
  if (!askPassword(state, "Please reenter password to verify:", again)) return;
  if (again != password) return ERRMSH(state, MSG_NOTVERIFIED);
  hide(state, password);
  WRITEAPART(state, state.io.OUTFILE, " Model is now hidden.");
}

void HIDDENENTRY(ENGINESTATE& state, bool extend) {
  // Extending an empty model is the same as entering a new one.
  const bool isnew = !extend || state.text.NLINES < 1;
  // Looked up before READMODELLINES goes on to further lines.
  const bool lpsyntax = std::string_view(state.io.CMDLINE).substr(0, state.io.CMDLEN).ends_with(LPMARK);
  TEXTLINES sealed;
  // The lines are read before anything is refused; otherwise the enciphered text would be left in
  // the input and be taken for commands.
  const bool fits = READMODELLINES(state, sealed, false);
  if (!isnew && state.text.MODELHIDDEN == 0) return ERRMSH(state, MSG_DISREGARDED);
  if (!fits) return ERRMSH(state, MSG_NOMEMORY);
  std::string text, password;
  if (!decipher(state, sealed.characters, text, password)) return;
  if (isnew)
    take(state, SPLITLINES(text), password, lpsyntax);
  else
    extendHidden(state, SPLITLINES(text), password);
}

bool TAKEHIDDENMODEL(ENGINESTATE& state, std::string_view text) {
  const TEXTLINES lines = SPLITLINES(text);
  if (!text.starts_with(FIRSTWORD)) return false;
  std::string sealed;
  for (int k = 2; k <= lines.count() && !ISENDWORD(lines.line(k)); ++k) sealed += lines.line(k);
  std::string model, password;
  if (!decipher(state, sealed, model, password)) {
    RLSCOMPANDGEN(state);
    (void)SETMODELLINES(state, {}); // no lines always fit
    SHOWMODEL(state);
    // True in spite of the failure: the text was of this kind and has been dealt with, so the
    // caller must not take it for plain model text.
    return true;
  }
  // Same password and same text: nothing is replaced, and what was compiled stays.
  const bool held = state.text.MODELHIDDEN > 0 && password == state.text.HIDEPWD;
  if (!held || !SAMEMODELTEXT(state, model))
    take(state, SPLITLINES(model), password, trimmed(lines.line(1)).ends_with(LPMARK));
  return true;
}

FAILURE HMODEL2(ENGINESTATE& state, int unit) {
  constexpr size_t SHORTEST = 64, WIDTH = 60;
  const TEXTLINES lines = MODELLINES(state);
  if (lines.characters.size() < SHORTEST) return MSG_SHORTMODEL;
  std::string key, text;
  if (!findKey(state, key)) return MSG_NOFILE;
  // Lines are joined by a newline, with none behind the last. Where char is signed, bytes from 128
  // up are negative, and the test c >= 0 keeps them from being turned into blanks.
  for (int k = 1; k <= lines.count(); ++k) {
    if (k > 1) text += '\n';
    // Control characters would pass for a wrong key; the language takes them for blanks.
    for (char c : lines.line(k)) text += (c >= 0 && c < ' ') || c == 127 ? ' ' : c;
  }
  FPUTLINE(state, unit, std::string(FIRSTWORD) + std::string(state.reader.SYNTAXMODE ? LPMARK : ""));
  const std::string sealed = ENCIPHERMODEL(text, state.text.HIDEPWD, key);
  // 150 characters become lines of 60, 60 and 30; the readers put them together again.
  for (size_t at = 0; at < sealed.size(); at += WIDTH) FPUTLINE(state, unit, sealed.substr(at, WIDTH));
  FPUTLINE(state, unit, "END");
  return 0;
}
