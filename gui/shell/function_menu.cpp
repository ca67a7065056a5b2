#include "gui/shell/function_menu.h"

#include <QMenu>

#include "engine/commands/help_texts.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/shell/main_window.h"

// The help on models lists them: "    Set Looping:", and below it "     @SUM( SET | COND: EXP)".
void fillFunctionMenu(QMenu& menu) {
  QMenu* group = nullptr;
  std::string_view help = HELPTOPICS[0].text;
  for (const QString& line : QString::fromUtf8(help.data(), qsizetype(help.size())).split('\n')) {
    QString text = line.trimmed();
    if (text.startsWith('@') && group)
      group->addAction(text, [text] { topText()->editor().insertPlainText(text); });
    else if (text.endsWith(':') && line.indexOf(text) == 4)
      group = menu.addMenu(text.chopped(1));
  }
}
