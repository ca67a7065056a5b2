// Hands and eyes for tests of windows. They run the whole program with the real engine, without a screen,
// each test in an empty folder of its own.
//
//   class SolveTest : public GuiTest {
//     Q_OBJECT
//   private Q_SLOTS:
//     void reportsTheOptimum() {
//       start();
//       type("MAX = X; X <= 4;");
//       pick("TALMO|Solve");
//       QVERIFY(text(window("Solution Report - TALMO1")).contains("4.000000"));
//     }
//   };
//   GUI_TEST(SolveTest)
//   #include "solve_test.moc"
//
// Wait with QTRY_VERIFY and its kin, never with a sleep: the engine's text arrives a moment after it is free.
#pragma once

#include <QApplication>
#include <QDialog>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>
#include <QTimer>

#include <cstdlib>
#include <functional>
#include <list>
#include <memory>

#include "gui/documents/command_window.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/session/session.h"
#include "gui/shell/main_window.h"

// Qt's own 5 seconds are too few where many programs share a core. Only what fails takes longer.
inline constexpr int PATIENCE = 60'000; // milliseconds
#undef QTRY_VERIFY
#undef QTRY_COMPARE
#define QTRY_VERIFY(condition) QTRY_VERIFY_WITH_TIMEOUT((condition), PATIENCE)
#define QTRY_COMPARE(value, expected) QTRY_COMPARE_WITH_TIMEOUT((value), (expected), PATIENCE)

// A model that no solver finishes soon.
inline constexpr const char* LONGMODEL =
    "SETS: I /1..1500/: X, C; ENDSETS\n"
    "CALC: @FOR( I( K): C( K) = 1 + 5 * @RAND( 0.1 + K / 5000)); ENDCALC\n"
    "MIN = @SUM( I( K): ( X( K) - C( K)) ^ 2) + ( @SUM( I( K): X( K) * C( K))) ^ 2\n"
    "  + @EXP( @SUM( I( K): X( K)) / 1500);\n"
    "@SUM( I( K): X( K)) >= 10; @FOR( I( K) | K #GT# 1: X( K) * X( K - 1) <= 4);\n";

// Windows that stand still for so many milliseconds are frozen. The more programs share a core, the longer
// they pause for each other.
inline double frozen() {
  double running = 0;
  getloadavg(&running, 1);
  return 1000 * std::max(1.0, running / QThread::idealThreadCount());
}
// Measures for how long they stand still.
class Pauses {
public:
  Pauses() {
    QObject::connect(&timer_, &QTimer::timeout, [this] { longest_ = std::max(longest_, clock_.restart()); });
    clock_.start();
    timer_.start(1);
  }
  qint64 longest() const { return std::max(longest_, clock_.elapsed()); } // in milliseconds

private:
  QTimer timer_;
  QElapsedTimer clock_;
  qint64 longest_ = 0;
};

class GuiTest : public QObject {
  Q_OBJECT
protected:
  void start(const QStringList& arguments = {}); // the program, in the current folder
  void write(const QString& file, const QByteArray& text);
  QByteArray read(const QString& file);

  void pick(const QString& menu); // "TALMO|Solve"; fails when it is greyed
  bool canPick(const QString& menu);
  // For a dialog that will come; without an answer it is cancelled, and the test fails. The dialog that comes
  // next with this title gets the first answer that is left for it.
  void answer(const QString& title, std::function<void(QDialog&)> what);
  void press(QDialog& dialog, const QString& button); // by its text, without "&"

  Document* window(const QString& title); // waits for it
  TextDocument* model();                  // the one in front
  void type(const QString& text);         // into the model in front, in place of its text
  static QString text(Document* document);
  static QString textOf(QDialog& dialog);                // of all its labels
  static QStringList doubledKeys(const QDialog& dialog); // underlined twice: they only move the focus
  void picture(QWidget& widget, const QString& name);    // into build/pictures, for somebody to look at

private Q_SLOTS:
  void init();
  void cleanup();

protected:
  bool eventFilter(QObject* object, QEvent* event) override;

private:
  QAction* find(const QString& menu);
  struct Answer {
    QString title;
    std::function<void(QDialog&)> what;
  };
  std::list<Answer> answers_;
  QStringList unanswered_;
  std::unique_ptr<QTemporaryDir> folder_;
  bool started_ = false;
};

int runGuiTest(int count, char** arguments, const std::function<QObject*()>& make);

#define GUI_TEST(CLASS)                                                                                      \
  int main(int count, char** arguments) {                                                                    \
    return runGuiTest(count, arguments, [] { return new CLASS; });                                           \
  }
