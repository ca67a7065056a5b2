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

#include <functional>
#include <list>
#include <memory>

#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/host/session.h"
#include "gui/shell/main_window.h"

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
  void picture(QWidget& widget, const QString& name); // into build/pictures, for somebody to look at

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
