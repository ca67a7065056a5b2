#include "gui/documents/window_kinds.h"

#include <QFileInfo>

namespace {
constexpr WindowKind KINDS[] = {
    {"", "", true},
    {"Talmo Model", "tm4", true},
    {"Talmo Report", "tmr", false},
    {"Command Window", "", false},
    {"Solution Report", "", false},
    {"Generated Model Report", "", false},
    {"Range Report", "", false},
    {"Export Summary Report", "", false},
    {"Model Formulation Report", "", false},
    {"Talmo Data", "tmz", true},
    {"Talmo Command Script", "tms", true},
    {"Talmo Model (Text Only)", "tmt", true},
    {"Talmo Graph", "", false},
    {"Talmo Matrix Picture", "", false},
    {"Talmo Model Stats", "", false},
    {"Talmo Debug Report", "", false},
    {"Persa Model", "ptx", true},
    {"Grid Report", "", false},
    {"Generated Dual Model Report", "", false},
    {"Generated Deteq Model Report", "", false},
    {"Generated Scenario Model Report", "", false},
    {"Nonlinear Row Report", "", false},
    {"Talmo Chart", "", false},
};
}

const WindowKind& windowKind(int kind) {
  return KINDS[kind];
}

int kindOfFile(const QString& path) {
  QString extension = QFileInfo(path).suffix().toLower();
  for (int kind :
       {WINDOW_MODEL, WINDOW_TEXTMODEL, WINDOW_REPORT, WINDOW_DATA, WINDOW_SCRIPT, WINDOW_PERSAMODEL})
    if (extension == windowKind(kind).extension) return kind;
  return WINDOW_NONE;
}
