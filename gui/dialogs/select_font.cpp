/*
 * Lets the user choose font, size, colour and style for the selected text. The dialog starts with
 * the format of the first selected character, completed from the editor's own font. On acceptance
 * a new format is built from the choices and replaces the one of the selection; cancelling leaves
 * the text as it was.
 */
#include "gui/dialogs/select_font.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFontComboBox>
#include <QFormLayout>
#include <QPainter>
#include <QSpinBox>

#include "gui/basics/form_dialog.h"
#include "gui/editor/editor.h"

namespace {

constexpr const char* COLOURS[] = {"Maroon", "Green", "Olive",  "Navy", "Purple",  "Teal", "Gray", "Silver",
                                   "Red",    "Lime",  "Yellow", "Blue", "Fuchsia", "Aqua", "White"};

void addColour(QComboBox& list, const QString& name, const QColor& colour) {
  QPixmap sample(list.iconSize() * list.devicePixelRatioF());
  sample.fill(colour);
  // The colour is stored as the item's data, by which selectFont finds it and reads it back.
  list.addItem(sample, name, colour);
}

} // namespace

// What is as everywhere in the window becomes no format, so that it follows the window.
void selectFont(Editor& editor) {
  constexpr int SMALLEST = 6, LARGEST = 200;
  QTextCursor selection = editor.textCursor();
  QTextCursor first(editor.document());
  first.setPosition(selection.selectionStart() + 1); // a format belongs to the character before
  QTextCharFormat now = first.charFormat();
  // What the character doesn't set itself is taken from the editor's font.
  QFont normal = editor.font(), font = now.font().resolve(normal);

  FormDialog dialog("Select Font");
  QFontComboBox family;
  family.setCurrentFont(font);
  QSpinBox size;
  size.setRange(SMALLEST, LARGEST);
  size.setValue(qRound(font.pointSizeF()));
  QComboBox colour;
  // Entry 0 carries no colour and means that of the window.
  colour.addItem("Normal");
  for (const char* name : COLOURS) addColour(colour, name, QColor(name));
  if (now.hasProperty(QTextFormat::ForegroundBrush)) {
    QColor own = now.foreground().color();
    // A colour outside the list is added under its code, so that it is shown and survives an
    // unchanged OK.
    if (colour.findData(own) < 0) addColour(colour, own.name(), own);
    colour.setCurrentIndex(colour.findData(own));
  }
  QCheckBox bold("&Bold"), italic("&Italic"), underlined("&Underlined");
  bold.setChecked(font.bold());
  italic.setChecked(font.italic());
  underlined.setChecked(font.underline());
  dialog.form().addRow("&Font:", &family);
  dialog.form().addRow("&Size:", &size);
  dialog.form().addRow("&Colour:", &colour);
  for (QCheckBox* style : {&bold, &italic, &underlined}) dialog.form().addRow("", style);
  if (!dialog.ask()) return;

  QTextCharFormat chosen;
  // QFontInfo names the family really in use, which can differ from the one requested.
  if (family.currentFont().family() != QFontInfo(normal).family())
    chosen.setFontFamilies(QStringList{family.currentFont().family()});
  // Both sizes are compared as whole points: if the window uses 10, leaving 10 sets nothing, while
  // 12 is stored.
  if (size.value() != qRound(normal.pointSizeF())) chosen.setFontPointSize(size.value());
  if (bold.isChecked()) chosen.setFontWeight(QFont::Bold);
  if (italic.isChecked()) chosen.setFontItalic(true);
  if (underlined.isChecked()) chosen.setFontUnderline(true);
  if (colour.currentIndex() > 0) chosen.setForeground(colour.currentData().value<QColor>());
  // Sets the format instead of merging it, so that a property missing from `chosen`, such as a
  // cleared Bold, is removed from the text.
  selection.setCharFormat(chosen);
}
