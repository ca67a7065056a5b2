// The kinds of windows: what stands in the title, and which files belong to them.
#pragma once

#include <QStringList>

enum {
  WINDOW_NONE = 0,
  WINDOW_MODEL = 1,
  WINDOW_REPORT = 2,
  WINDOW_COMMANDS = 3,
  WINDOW_SOLUTION = 4,
  WINDOW_GENERATED = 5,
  WINDOW_RANGE = 6,
  WINDOW_EXPORT = 7,
  WINDOW_FORMULATION = 8,
  WINDOW_DATA = 9,
  WINDOW_SCRIPT = 10,
  WINDOW_TEXTMODEL = 11,
  WINDOW_GRAPH = 12,
  WINDOW_PICTURE = 13,
  WINDOW_STATISTICS = 14,
  WINDOW_DEBUG = 15,
  WINDOW_PERSAMODEL = 16,
  WINDOW_GRID = 17,
  WINDOW_DUAL = 18,
  WINDOW_DETEQ = 19,
  WINDOW_SCENARIO = 20,
  WINDOW_NONLINEARROWS = 21,
  WINDOW_CHART = 22
};

struct WindowKind {
  const char* title;
  const char* extension; // without the dot; "" for windows without files of their own
  int fileType;          // what the file dialogs offer first
  bool asksToSave;
};

const WindowKind& windowKind(int kind);
inline bool isModelKind(int kind) {
  return kind == WINDOW_MODEL || kind == WINDOW_TEXTMODEL || kind == WINDOW_PERSAMODEL;
}
int kindOfFile(const QString& path); // by its extension, WINDOW_NONE for others

// File types as file dialogs offer them, "Talmo Data (*.tmz)"; the one of the kind comes first.
QStringList openFilters(int kind);
QStringList saveFilters(int kind);
QStringList importFilters();
QString filterExtension(const QString& filter); // "tmz"
bool hasKnownExtension(const QString& path);    // of these types, or of any text
