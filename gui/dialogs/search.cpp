/*
 * Finds and replaces text in the document in front, and goes to a line. The shared `search` holds
 * the last request: SearchWindow::act fills it from the fields before each action, and pattern,
 * selectNext and replaceAll read it from there. This lets findNext repeat a search without a
 * window. There is at most one window of each kind, kept in `windows`; it stays open between
 * searches and is created anew after closing.
 */
#include "gui/dialogs/search.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPointer>
#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpression>
#include <QTextBlock>

#include "gui/basics/desk.h"
#include "gui/basics/form_dialog.h"
#include "gui/basics/help.h"
#include "gui/basics/number_field.h"
#include "gui/basics/placing.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"

namespace {

// Kept for the next search.
struct Search {
  // act fills these fields by position, so their order must match the list there.
  QString text, replacement;
  bool wholeWords = false, matchCase = false, up = false;
};
Search search;

// "COST" is no whole word in "COST_A" or "@COST".
QRegularExpression pattern() {
  // The text is escaped and so taken literally: "X(1)" looks for just these characters.
  QString text = QRegularExpression::escape(search.text);
  if (search.wholeWords) text = "(?<![\\w@])" + text + "(?!\\w)";
  // Makes \w cover letters beyond ASCII, so that whole words work for accented names too.
  QRegularExpression::PatternOptions options = QRegularExpression::UseUnicodePropertiesOption;
  if (!search.matchCase) options |= QRegularExpression::CaseInsensitiveOption;
  return QRegularExpression(text, options);
}

// It overrides what the pattern says.
QTextDocument::FindFlags caseFlag() {
  return search.matchCase ? QTextDocument::FindCaseSensitively : QTextDocument::FindFlags();
}

// A window deletes itself on closing, and its pointer then becomes null by itself.
QPointer<QDialog> windows[2]; // by their SearchKind

// Moves the windows to search in off the place that is selected, to its side: the next one may lie below.
void showFound(const Editor& editor) {
  const QWidget& text = *editor.viewport();
  const QTextCursor selection = editor.textCursor();
  QTextCursor start = selection;
  start.setPosition(selection.selectionStart());
  // Each cursorRect is only the caret's narrow rectangle, at the start and at the caret's end of
  // the selection; united they span the place.
  const QRect found = editor.cursorRect(start) | editor.cursorRect(selection);
  const QRect place(text.mapToGlobal(found.topLeft()), found.size());
  // As wide as the place but as high as the visible text. A window that clears this column also
  // leaves the lines above and below free.
  const QRect column(place.left(), text.mapToGlobal(QPoint()).y(), place.width(), text.height());
  for (QDialog* window : windows)
    if (window && window->isVisible() && window->frameGeometry().intersects(place)) uncover(*window, column);
}

// Selects the next place, going on at the other end of the text. False: there is none.
bool selectNext(Editor& editor) {
  const QTextDocument& text = *editor.document();
  QTextDocument::FindFlags flags = caseFlag();
  if (search.up) flags |= QTextDocument::FindBackward;
  // find starts behind the selection, or before it when going up, so a repeated call moves on from
  // the last place.
  QTextCursor found = text.find(pattern(), editor.textCursor(), flags);
  if (found.isNull()) {
    QTextCursor end(editor.document());
    if (search.up) end.movePosition(QTextCursor::End);
    // The second attempt covers the whole text from its other end. A place that occurs only once
    // is thus found again and counts as success.
    found = text.find(pattern(), end, flags);
  }
  if (found.isNull()) return false;
  editor.setTextCursor(found);
  showFound(editor);
  return true;
}

// Whether the selection is exactly one match. The pattern gets the whole line with an offset, not
// just the selected part, so that the whole-word test sees the neighbouring characters. The
// lengths must agree as well: with "COS" selected out of "COST", a search for "COST" matches four
// characters, not three, and nothing is replaced.
bool isFound(const QTextCursor& selection) {
  const QTextBlock line = selection.document()->findBlock(selection.selectionStart());
  const int start = selection.selectionStart() - line.position();
  const QRegularExpressionMatch match = pattern().match(line.text(), start, QRegularExpression::NormalMatch,
                                                        QRegularExpression::AnchorAtOffsetMatchOption);
  return match.hasMatch() && match.capturedLength() == selection.selectionEnd() - selection.selectionStart();
}

int replaceAll(Editor& editor) {
  int count = 0;
  // Starts at the beginning of the text and goes down, wherever the caret is and whichever
  // direction is chosen.
  QTextCursor place(editor.document());
  place.beginEditBlock(); // one step for Undo
  const QRegularExpression what = pattern();
  for (;;) {
    QTextCursor found = editor.document()->find(what, place, caseFlag());
    if (found.isNull()) break;
    place.setPosition(found.selectionStart());
    place.setPosition(found.selectionEnd(), QTextCursor::KeepAnchor);
    // Afterwards `place` stands behind the inserted text, so the replacement is not searched
    // itself. Replacing "A" by "AA" therefore comes to an end.
    place.insertText(search.replacement);
    ++count;
  }
  // Must be reached for each beginEditBlock; for this reason the loop is left by break and not by
  // return.
  place.endEditBlock();
  return count;
}

QString notFound() {
  return '"' + search.text + "\" was not found.";
}

class SearchWindow : public QDialog {
public:
  // Both fields get the window as parent at once. In the Find window the replacement field is in
  // no layout, yet it still needs an owner, because act reads it in either kind.
  explicit SearchWindow(SearchKind kind)
      : QDialog(&desk()), text_(new QLineEdit(this)), replacement_(new QLineEdit(this)),
        wholeWords_(new QCheckBox("Match &whole word only")), matchCase_(new QCheckBox("Match &case")),
        up_(new QRadioButton("&Up")), down_(new QRadioButton("&Down")), result_(new QLabel) {
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowTitle(kind == SEARCH_FIND ? "Find" : "Replace");

    auto* fields = new QFormLayout;
    fields->addRow("Fi&nd what:", text_);
    if (kind == SEARCH_REPLACE)
      fields->addRow("Re&place with:", replacement_);
    else
      replacement_->hide();
    fields->addRow("", wholeWords_);
    fields->addRow("", matchCase_);
    auto* direction = new QHBoxLayout;
    direction->addWidget(up_);
    direction->addWidget(down_);
    direction->addStretch();
    fields->addRow("Direction:", direction);
    result_->setTextFormat(Qt::PlainText);
    result_->setWordWrap(true);
    result_->setMinimumWidth(fontMetrics().averageCharWidth() * 40);
    fields->addRow(result_);

    auto* buttons = new QDialogButtonBox(Qt::Vertical);
    auto add = [&](const char* name, void (SearchWindow::*action)()) {
      QPushButton* button = buttons->addButton(name, QDialogButtonBox::ActionRole);
      connect(button, &QPushButton::clicked, this, [this, action] { act(action); });
      // The actions are available only while there is something to look for, so the pattern is not
      // built from an empty field.
      connect(text_, &QLineEdit::textChanged, button,
              [button](const QString& text) { button->setEnabled(!text.isEmpty()); });
      // Fits the field, which is still empty here; begin fills it and thereby enables the buttons.
      button->setEnabled(false);
      return button;
    };
    add("&Find Next", &SearchWindow::find)->setDefault(true);
    if (kind == SEARCH_REPLACE) {
      add("&Replace", &SearchWindow::replace);
      add("Replace &All", &SearchWindow::replaceEverywhere);
    }
    connect(buttons->addButton(QDialogButtonBox::Close), &QPushButton::clicked, this, &QDialog::close);
    QPushButton* help = buttons->addButton(QDialogButtonBox::Help);
    connect(help, &QPushButton::clicked, this, [this] { showHelp(windowTitle()); });
    pressWithF1(help);

    auto* layout = new QHBoxLayout(this);
    layout->addLayout(fields);
    layout->addWidget(buttons);
    wholeWords_->setChecked(search.wholeWords);
    matchCase_->setChecked(search.matchCase);
    (search.up ? up_ : down_)->setChecked(true);
    replacement_->setText(search.replacement);
  }

  // With the word that is selected in the text, else the one of the last search.
  void begin() {
    const TextDocument* document = topText();
    // selectedText marks line breaks with the paragraph separator. A selection over several lines
    // can't go into the field, so the last search is offered instead.
    const QString selected = document ? document->editor().textCursor().selectedText() : "";
    const bool isLine = !selected.isEmpty() && !selected.contains(QChar::ParagraphSeparator);
    text_->setText(isLine ? selected : search.text);
    text_->selectAll();
    text_->setFocus();
    show();
    raise();
    activateWindow();
  }

private:
  // Stores the fields in `search` first, then runs the action. The check for a document in front
  // is made here for all actions, which is why editor() can use topText() directly.
  void act(void (SearchWindow::*action)()) {
    search = {plainLines(text_->text()), plainLines(replacement_->text()), wholeWords_->isChecked(),
              matchCase_->isChecked(), up_->isChecked()};
    result_->clear();
    if (topText())
      (this->*action)();
    else
      result_->setText("No window with text is in front.");
  }

  static Editor& editor() { return topText()->editor(); }

  void find() {
    if (!selectNext(editor())) result_->setText(notFound());
  }

  // The place that was found is selected.
  void replace() {
    // If the selection is no match, as on a first press, nothing is changed and the next place is
    // only selected. The following press replaces it and moves on.
    QTextCursor selection = editor().textCursor();
    if (isFound(selection)) selection.insertText(search.replacement);
    find();
  }

  void replaceEverywhere() {
    const int count = replaceAll(editor());
    result_->setText(count == 0
                         ? notFound()
                         : QString::number(count) + (count == 1 ? " place" : " places") + " replaced.");
  }

  QLineEdit *text_, *replacement_;
  QCheckBox *wholeWords_, *matchCase_;
  QRadioButton *up_, *down_;
  QLabel* result_;
};

} // namespace

void openSearch(SearchKind kind) {
  if (!windows[kind]) windows[kind] = new SearchWindow(kind);
  // The cast is right because this function alone fills `windows`, and only with SearchWindows.
  static_cast<SearchWindow*>(windows[kind].data())->begin();
}

void findNext() {
  // The Find window opens when nothing has been looked for yet and also when nothing is found.
  // Otherwise a text document must be in front.
  if (search.text.isEmpty() || !selectNext(topText()->editor())) openSearch(SEARCH_FIND);
}

// Needs a text document in front.
void askLine() {
  Editor& editor = topText()->editor();
  FormDialog dialog("Go To Line");
  // The widgets are declared after the dialog and so destroyed before it. They leave their parent
  // in time, and it doesn't delete them a second time.
  NumberField line(1, editor.blockCount(), editor.lineOfCaret());
  QPushButton top("&Top"), bottom("&Bottom");
  QHBoxLayout ends;
  for (auto [button, number] : {std::pair(&top, 1), std::pair(&bottom, editor.blockCount())}) {
    ends.addWidget(button);
    // Enter is to confirm the typed number, not to press Top or Bottom.
    button->setAutoDefault(false);
    // number is copied because the loop's variable is gone by the time of the click. Either button
    // sets the field and accepts, so the line is read from one place below.
    QObject::connect(button, &QPushButton::clicked, &dialog, [&, number = number] {
      line.setValue(number);
      dialog.accept();
    });
  }
  dialog.form().addRow("&Go to line number:", &line);
  dialog.form().addRow("", &ends);
  if (dialog.ask()) editor.goToLine(line.value());
}
