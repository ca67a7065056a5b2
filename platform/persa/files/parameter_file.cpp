// Parameters as a text file: a line "number value" for each.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"

#include <cmath>

using namespace persa;

// Loads and saves a model's parameters as text, numbers first and values after them. Reading fills
// a copy of the model's parameters, which goes into the model once the whole file has been
// accepted, so a bad line leaves the old values in place.
int QSreadModelParameter(int handle, const char* file) {
  return changing(handle, [&](MODEL& model) -> int {
    std::string text;
    if (int error = readFile(file, text)) return error;
    PARAMETERS parameters = model.parameters;
    LINES lines(text);
    std::vector<std::string_view> words;
    while (lines.next()) {
      splitWords(lines.line, words);
      if (words.empty()) continue;
      std::optional<double> id = readNumber(words[0]), value;
      if (words.size() == 2) value = readNumber(words[1]);
      bool isKnown = id && value && PARAMETERS::isKnown(*id);
      // A line fails if it hasn't two numbers, names an unknown parameter or has a value that set
      // refuses.
      if (!isKnown || parameters.set(int(*id), *value, PARAMETERS::isDouble(int(*id)))) {
        model.fileErrorLine = lines.number;
        model.fileErrorText = lines.line.substr(0, MAXNAME);
        return ERR_FILE;
      }
    }
    model.parameters = parameters;
    return 0;
  });
}

int QSwriteModelParameter(int handle, const char* file) {
  return reading(handle, [&](MODEL& model) {
    std::string text;
    for (int id : PARAMETERS::numbers())
      text += std::to_string(id) + " " + numberText(model.parameters[id]) + "\n";
    return writeFile(file, text);
  });
}
