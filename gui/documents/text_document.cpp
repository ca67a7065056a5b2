#include "gui/documents/text_document.h"

#include <QSplitter>
#include <QVBoxLayout>

#include "engine/solver/SOLVER.h"
#include "gui/editor/editor.h"
#include "gui/host/session.h"
#include "gui/shell/main_window.h"

TextDocument::TextDocument(int kind) : Document(kind), panes_(new QSplitter), editor_(new Editor) {
  panes_->addWidget(editor_);
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins(0, 0, 0, 0);
  layout->addWidget(panes_);
  setFocusProxy(editor_);
  connect(editor_, &Editor::textChanged, this, &Document::changed);
  connect(editor_, &Editor::selectionChanged, this, &Document::changed);
}

std::optional<CommandState> TextDocument::state(Command command) const {
  if (command == Command::Solve)
    return CommandState{isModelKind(kind()) && !editor_->isEmpty() && session().isFree(), working};
  return {};
}

bool TextDocument::perform(Command command) {
  if (command != Command::Solve) return false;
  run(RUN_SOLVE);
  return true;
}

TextDocument* newModel() {
  constexpr int KINDS[] = {WINDOW_TEXTMODEL, WINDOW_MODEL, WINDOW_PERSAMODEL};
  int format = session().facts().options.FILFMT;
  auto* document = new TextDocument(KINDS[std::clamp(format, 0, 2)]);
  QList<Document*> others = mainWindow().documents();
  auto taken = [&](const QString& name) {
    return std::any_of(others.begin(), others.end(),
                       [&](Document* other) { return other->modelName == name; });
  };
  int number = static_cast<int>(others.size()) + 1; // counts its own window
  while (taken("TALMO" + QString::number(number))) number++;
  document->modelName = "TALMO" + QString::number(number);
  mainWindow().show(document);
  return document;
}

TextDocument* showReport(int kind, const QString& modelName, const std::string& text) {
  if (text.find_first_not_of(" \r\n") == text.npos) return nullptr;
  auto* document = new TextDocument(kind);
  document->modelName = modelName;
  document->editor().setPlainText(QString::fromStdString(text));
  mainWindow().show(document);
  return document;
}
