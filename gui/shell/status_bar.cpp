/*
 * Shows passing texts, progress, the state of the text in front and the time. Tips give way while
 * the text is locked, and an empty text turns into a hint when it is not. ProgressSteps doesn't
 * touch the bar: it works out a range and values for it.
 */
#include "gui/shell/status_bar.h"

#include <QGuiApplication>
#include <QLabel>
#include <QProgressBar>
#include <QTextBlock>
#include <QTimer>

#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"

// The members are set in the order of their declaration, on which these formulas rely. A maximum
// of 100000 gives scale 2, range 50000 and a first move at 2500.
ProgressSteps::ProgressSteps(int maximum)
    : maximum_(std::max(maximum, 1)), scale_(maximum_ / 65535 + 1), step_(std::max(maximum_ / 40, 1)),
      next_(step_) {}

int ProgressSteps::move(int position) {
  if (position < next_) return -1;
  // Capped, so that the last position gets through: after 99 of 100, with steps of 2, the next
  // move is at 100, not 101.
  next_ = std::min(maximum_, position + step_);
  return position / scale_;
}

QString clockText(QTime time) {
  // 13:05 becomes "1:05 pm", with a space in front to fill eight places.
  int hour = time.hour() > 12 ? time.hour() - 12 : time.hour();
  return QString("%1:%2 %3")
      .arg(hour)
      .arg(time.minute(), 2, 10, QChar('0'))
      .arg(time.hour() < 12 ? "am" : "pm")
      .rightJustified(8);
}

StatusBar::StatusBar() : text_(new QLabel), progress_(new QProgressBar) {
  constexpr int MILLISECONDS = 30000;
  int margin = fontMetrics().averageCharWidth();
  setContentsMargins(margin, 0, margin, 0);
  text_->setTextFormat(Qt::PlainText);
  text_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // a long text widens no window
  addWidget(text_, 1);
  progress_->setTextVisible(false);
  progress_->setMaximumHeight(fontMetrics().height());
  addPermanentWidget(progress_, 1);
  progress_->hide();
  overwrite_ = addPane("OVR");
  modified_ = addPane("MOD");
  solve_ = addPane("SOLVE");
  position_ = addPane("Ln 99999, Col 999");
  clock_ = addPane("00:00 pm");
  for (QLabel* pane : {overwrite_, modified_, solve_}) pane->setEnabled(false);
  auto* timer = new QTimer(this);
  connect(timer, &QTimer::timeout, this, &StatusBar::showTime);
  timer->start(MILLISECONDS);
  showTime();
  showText("");
}

QLabel* StatusBar::addPane(const QString& widest) {
  auto* pane = new QLabel(widest);
  // The sample text sets the least width, so a pane doesn't shrink when it gets a shorter one.
  pane->setMinimumWidth(pane->sizeHint().width());
  addPermanentWidget(pane);
  return pane;
}

void StatusBar::showText(const QString& text) {
  text_->setText(text.isEmpty() && !locked_ ? "For help, press F1" : text.trimmed());
}

void StatusBar::showTip(const QString& text) {
  if (!locked_) showText(text);
}

void StatusBar::lockText(const QString& text) {
  locked_ = true;
  showText(text);
}

void StatusBar::unlockText(const QString& text) {
  locked_ = false;
  showText(text);
}

void StatusBar::showDuring(const QString& text, const std::function<void()>& work) {
  // Writes to the label directly, so the text shows even while another is locked, and puts back
  // what stood there.
  QString before = text_->text();
  text_->setText(text);
  // Painted at once: an update left to the event loop could wait until the work is over.
  text_->repaint();
  QGuiApplication::setOverrideCursor(Qt::WaitCursor);
  work();
  QGuiApplication::restoreOverrideCursor();
  text_->setText(before);
}

void StatusBar::beginProgress(int range) {
  progress_->setRange(0, range > 1 ? range : 0); // without steps it just moves
  progress_->setValue(0);
  progress_->show();
}

void StatusBar::moveProgress(int position) {
  progress_->setValue(position);
}

void StatusBar::endProgress() {
  progress_->hide();
}

void StatusBar::showState(const Document* front, bool solving) {
  // Null for no document and for one that is no text; the position then stays empty.
  const auto* text = qobject_cast<const TextDocument*>(front);
  const Editor* editor = text ? &text->editor() : nullptr;
  overwrite_->setEnabled(editor && editor->overwriteMode());
  modified_->setEnabled(editor && editor->document()->isModified());
  solve_->setEnabled(solving);
  position_->clear();
  if (!editor || editor->textCursor().hasSelection()) return;
  position_->setText(
      QString("Ln %1, Col %2").arg(editor->lineOfCaret()).arg(editor->textCursor().positionInBlock() + 1));
}

void StatusBar::showTime() {
  clock_->setText(clockText(QTime::currentTime()));
}
