// Every window with text: models, data, scripts, reports and the command window.
#pragma once

#include <string>

#include "engine/core/records.h"
#include "gui/documents/document.h"
#include "gui/documents/run_choices.h"

class Editor;
class QSplitter;

class TextDocument : public Document {
  Q_OBJECT
public:
  explicit TextDocument(int kind);
  Editor& editor() const { return *editor_; }
  void setKind(int kind) override;
  QSplitter& panes() const { return *panes_; } // the outline is its second pane

  RunChoices choices;

  size_t solvedModel = 0; // what was solved here last, as Facts know it

  FILESTAMP fileStamp; // of its file, when it was read or written last

  [[nodiscard]] bool save();   // asks for a name when it has no file; false: not saved
  [[nodiscard]] bool saveAs(); // asks for a name
  bool mayClose() override;
  void print(QPrinter& printer) override;

Q_SIGNALS:
  void outlined(const std::vector<OBJVIEWENTRY>& entries, const std::string& text); // by a run of the text

private:
  [[nodiscard]] bool saveTo(const QString& file);
  void showMenu(const QPoint& place);

  QSplitter* panes_;
  Editor* editor_;
  bool plainAgreed_ = false; // the user knows that the file keeps no fonts
};

TextDocument* topText();             // null unless a text is in front
TextDocument* topModel();            // null unless a model is in front
TextDocument* modelInSight();        // that one, or the one that the report or chart in front tells of
int modelKind();                     // that the option FILFMT names
TextDocument* newModel();            // of this kind
TextDocument* newDocument(int kind); // empty, with a name of its own
// A report on a model in a window of its own; null when the text is nothing but blanks.
TextDocument* showReport(int kind, const QString& modelName, const std::string& text,
                         Document* source = nullptr);
