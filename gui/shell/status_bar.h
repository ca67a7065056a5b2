// The status bar: a text, the progress of long work, the state of the text in front, and a clock.
#pragma once

#include <QStatusBar>
#include <QTime>

#include <functional>

class Document;
class QLabel;
class QProgressBar;

// Moves of the progress bar: some forty, however many steps the work has.
class ProgressSteps {
public:
  explicit ProgressSteps(int maximum);
  int range() const { return maximum_ / scale_; }
  int move(int position); // where the bar goes; -1: it stays

private:
  int maximum_, scale_, step_, next_;
};

QString clockText(QTime time);

class StatusBar : public QStatusBar {
  Q_OBJECT
public:
  StatusBar();

  void showTip(const QString& text); // of a menu; not seen while the text is locked
  void lockText(const QString& text);
  void unlockText(const QString& text);
  void showDuring(const QString& text, const std::function<void()>& work); // with the cursor of a clock

  void beginProgress(int range);
  void moveProgress(int position);
  void endProgress();

  void showState(const Document* front, bool solving);

private:
  QLabel* addPane(const QString& widest);
  void showText(const QString& text);
  void showTime();

  QLabel *text_, *overwrite_, *modified_, *solve_, *position_, *clock_;
  QProgressBar* progress_;
  bool locked_ = false;
};
