/*
 * Asks the user for a text, a number or a decision and waits for the answer. The three functions
 * build a Question on the stack, add a field or a hint where needed, and call ask, which returns
 * true only for the accepting button. The field is read after that, while the Question still
 * exists. Positions are remembered by title for as long as the program runs.
 */
#include "gui/dialogs/prompts.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QLabel>
#include <QLineEdit>
#include <QMap>
#include <QPushButton>
#include <QVBoxLayout>

#include "gui/basics/desk.h"
#include "gui/basics/entries.h"

namespace {

// A text above one or two buttons, perhaps with a field between them.
class Question : public QDialog {
public:
  // Without `refuse` there is one button, but Escape and closing the window still count as
  // refusing.
  Question(const QString& title, const QString& text, const char* accept, const char* refuse)
      : QDialog(hasDesk() ? &desk() : nullptr), layout_(new QVBoxLayout(this)) {
    setWindowTitle(title);
    setMinimumWidth(fontMetrics().averageCharWidth() * 50); // for the title
    if (!text.isEmpty()) addText(text);
    auto* buttons = new QDialogButtonBox;
    accept_ = buttons->addButton(accept, QDialogButtonBox::AcceptRole);
    accept_->setDefault(true);
    if (refuse) buttons->addButton(refuse, QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    layout_->addWidget(buttons);
  }

  QLineEdit& addField(const QString& value) {
    auto* field = new QLineEdit(value);
    // What the user types replaces the preset value at once.
    field->selectAll();
    layout_->insertWidget(1, field);
    // The field is created after the buttons, so Tab would otherwise reach it last.
    setTabOrder(field, accept_);
    field->setFocus();
    return *field;
  }

  // Call it after addField, whose field takes the place before it.
  QLabel& addHint() { // below the field
    auto* hint = new QLabel;
    layout_->insertWidget(2, hint);
    return *hint;
  }

  QPushButton& acceptButton() { return *accept_; }

  // It comes back to the place where the user has left the last one of this title.
  bool ask() {
    const auto place = places.find(windowTitle());
    // The size must fit the present text before the old place is applied; only the corner is
    // remembered, not the size.
    adjustSize();
    if (place != places.end()) setGeometry(QRect(*place, size()));
    return exec() == Accepted;
  }

  // Accepting, refusing and Escape all end here, so the place is kept whatever the answer.
  void done(int result) override {
    places[windowTitle()] = geometry().topLeft(); // with the frame, which comes later, it would creep away
    QDialog::done(result);
  }

private:
  static inline QMap<QString, QPoint> places;

  void addText(const QString& text) {
    auto* label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    const int widest = fontMetrics().averageCharWidth() * 80;
    // A text wider than 80 average characters is wrapped. The minimum width keeps the wrapped
    // label from becoming narrow and tall.
    if (label->sizeHint().width() > widest) {
      label->setWordWrap(true);
      label->setMinimumWidth(widest);
    }
    layout_->addWidget(label);
  }

  QVBoxLayout* layout_;
  QPushButton* accept_;
};

// Nothing comes back for blank text, for what the parser takes as no value, and for what it can't
// read.
std::optional<double> numberIn(const QString& text) {
  bool isNone, isBad;
  const double value = ParseDoubleOrNone(text.trimmed(), isNone, isBad);
  if (isNone || isBad || text.trimmed().isEmpty()) return {};
  return value;
}

} // namespace

std::optional<QString> askText(const QString& prompt, bool secret) {
  constexpr int LONGEST = 199;
  Question question("TALMO", prompt, "OK", "&Cancel");
  QLineEdit& field = question.addField("");
  field.setMaxLength(LONGEST);
  field.setEchoMode(secret ? QLineEdit::Password : QLineEdit::Normal);
  // Cancelling gives nothing, whereas OK on an empty field gives an empty text; callers can tell
  // the two apart.
  if (!question.ask()) return {};
  return field.text();
}

std::optional<double> askNumber(const QString& prompt, const QString& name) {
  Question question("Talmo Runtime Input", prompt + "\n\n" + name, "OK", "&Cancel");
  QLineEdit& field = question.addField("0");
  QLabel& hint = question.addHint();
  // The captured references stay valid because the field, the hint and the question all live until
  // this function returns.
  QObject::connect(&field, &QLineEdit::textChanged, [&](const QString& text) {
    const bool isNumber = numberIn(text).has_value();
    // OK works only while the field holds a number, so an accepted question has one to return. The
    // preset "0" is a number, hence the button may start enabled. An empty field disables it too,
    // but shows no hint.
    question.acceptButton().setEnabled(isNumber);
    hint.setText(isNumber || text.isEmpty() ? "" : "Numbers are written like 3.5.");
  });
  if (!question.ask()) return {};
  return numberIn(field.text());
}

// With a single button, false means that the window was closed without pressing it.
bool askToGoOn(const QString& title, const QString& text, const char* goOn, const char* stop) {
  return Question(title, text, goOn, stop).ask();
}
