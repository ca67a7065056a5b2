/*
 * Keeps one table of window kinds and one of file types, and answers questions about titles,
 * extensions and dialog filters from them. A kind points to its file type by position, so the
 * tables and their enums must stay in step. Extensions of paths are compared in lower case.
 */
#include "gui/documents/window_kinds.h"

#include <QFileInfo>

#include <algorithm>

namespace {

// In the order of the file dialogs.
enum { MODELS, TEXTMODELS, DATA, SCRIPTS, REPORTS, MPSMODELS, PERSAMODELS, MPIMODELS, LPMODELS, ALLFILES };
// A type added here needs its name at the same position in the enum above.
const QStringList FILETYPES = {
    "Talmo Models (*.tm4)", "Talmo Text Models (*.tmt)", "Talmo Data (*.tmz)",
    "Talmo Script (*.tms)", "Talmo Report (*.tmr)",      "MPS Models (*.mps)",
    "Persa Models (*.ptx)", "MPI Models (*.mpi)",        "LP Format Models (*.lp)",
    "All Files (*)",
};

// The position of a row is its WINDOW_ number, so rows must not change places.
constexpr WindowKind KINDS[] = {
    {"", "", ALLFILES, true},
    {"Talmo Model", "tm4", MODELS, true},
    {"Talmo Report", "tmr", REPORTS, false},
    {"Command Window", "", REPORTS, false},
    {"Solution Report", "", REPORTS, false},
    {"Generated Model Report", "", REPORTS, false},
    {"Range Report", "", REPORTS, false},
    {"Export Summary Report", "", REPORTS, false},
    {"Model Formulation Report", "", REPORTS, false},
    {"Talmo Data", "tmz", DATA, true},
    {"Talmo Command Script", "tms", SCRIPTS, true},
    {"Talmo Model (Text Only)", "tmt", TEXTMODELS, true},
    {"Talmo Graph", "", REPORTS, false},
    {"Talmo Matrix Picture", "", REPORTS, false},
    {"Talmo Model Stats", "", REPORTS, false},
    {"Talmo Debug Report", "", REPORTS, false},
    {"Persa Model", "ptx", PERSAMODELS, true},
    {"Grid Report", "", REPORTS, false},
    {"Generated Dual Model Report", "", REPORTS, false},
    {"Generated Deteq Model Report", "", REPORTS, false},
    {"Generated Scenario Model Report", "", REPORTS, false},
    {"Nonlinear Row Report", "", REPORTS, false},
    {"Talmo Chart", "", REPORTS, false},
};

} // namespace

const WindowKind& windowKind(int kind) {
  // kind is the index as it stands and must be one of the WINDOW_ numbers.
  return KINDS[kind];
}

int kindOfFile(const QString& path) {
  QString extension = QFileInfo(path).suffix().toLower();
  // Only kinds with an extension are tried. The others have "", which would match a file without
  // one.
  for (int kind :
       {WINDOW_MODEL, WINDOW_TEXTMODEL, WINDOW_REPORT, WINDOW_DATA, WINDOW_SCRIPT, WINDOW_PERSAMODEL})
    if (extension == windowKind(kind).extension) return kind;
  return WINDOW_NONE;
}

QStringList openFilters(int kind) {
  QStringList filters = FILETYPES;
  // The rest keep their order: for WINDOW_DATA the type at 2 goes to 0, and the two before it move
  // down.
  filters.move(windowKind(kind).fileType, 0);
  return filters;
}

QStringList saveFilters(int kind) {
  QStringList filters = {FILETYPES[windowKind(kind).fileType]};
  if (kind == WINDOW_MODEL) filters << FILETYPES[TEXTMODELS];
  if (kind == WINDOW_TEXTMODEL) filters << FILETYPES[MODELS];
  return filters;
}

QStringList importFilters() {
  return {FILETYPES[MPSMODELS], FILETYPES[MPIMODELS], FILETYPES[LPMODELS]};
}

QString filterExtension(const QString& filter) {
  // "Talmo Data (*.tmz)" leaves "tmz)", and chop() takes the bracket. "All Files (*)" contains no
  // "*." and gives an empty string.
  QString extension = filter.section("*.", 1);
  extension.chop(1);
  return extension;
}

bool hasKnownExtension(const QString& path) {
  const QString extension = QFileInfo(path).suffix().toLower();
  return QStringList{"txt", "log"}.contains(extension) ||
         std::any_of(FILETYPES.begin(), FILETYPES.end(), [&](const QString& type) {
           // A path without an extension would otherwise match "All Files (*)".
           return !extension.isEmpty() && filterExtension(type) == extension;
         });
}
