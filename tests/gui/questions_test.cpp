// What the engine asks and tells in the middle of its work.
#include <QClipboard>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpression>
#include <QTreeWidget>

#include "engine/core/option_state.h"
#include "gui/charts/chart_window.h"
#include "gui/session/solver_figures.h"
#include "tests/gui/gui_test.h"

// Solves small models that stop for the user, and checks both the dialog and what becomes of the
// run after the answer. Answers are registered in the order in which the engine will ask, before
// the pick that starts the solve. Where one dialog leads to another, the inner answer is
// registered within the outer one. The selection of the best solutions is different: it is a tool
// window that stays open beside the documents, so its test works on it directly.
class QuestionsTest : public GuiTest {
  Q_OBJECT

  static QPushButton* button(QDialog& dialog, const QString& name) {
    // Null means that there is no such button, which some tests check for. Names are given without
    // the '&'.
    for (auto* each : dialog.findChildren<QPushButton*>())
      if (each->text().remove('&') == name) return each;
    return nullptr;
  }

private Q_SLOTS:
  void asksForValues() {
    start();
    type("SETS: P /A, B/: C, X; ENDSETS\nDATA: C = ?, 3; ENDDATA\n"
         "MAX= @SUM( P( I): C( I) * X( I)); @FOR( P( I): X( I) <= 10);");
    // Turning the question away counts as an interrupt by the user, and the error window that
    // follows says so.
    answer("Talmo Runtime Input", [](QDialog& question) { question.reject(); });
    answer("TALMO Error Message", [&](QDialog& error) {
      QVERIFY(textOf(error).contains("A user interrupt occurred."));
      error.accept();
    });
    pick("TALMO|Solve");
    // Clears away all but the model, which is solved again below without being typed anew.
    mainWindow().closeAll(model());

    answer("Talmo Runtime Input", [&](QDialog& question) {
      QVERIFY(textOf(question).contains("Please input a value for:\n\nC( A)"));
      auto* field = question.findChild<QLineEdit*>();
      // OK is grey for an empty field, a decimal comma and words. Blanks around a number are
      // accepted.
      for (const char* wrong : {"", "5,5", "None", "x"}) {
        field->setText(wrong);
        QVERIFY2(!button(question, "OK")->isEnabled(), wrong);
      }
      field->setText(" 5 ");
      picture(question, "runtime-input");
      press(question, "OK");
    });
    pick("TALMO|Solve");
    // Only C( A) is asked for, as C( B) is given as 3. With both X at 10 the maximum is 5 * 10 + 3
    // * 10 = 80.
    QVERIFY(text(window("Solution Report - TALMO1")).contains("80.00000"));
  }

  // The time that somebody takes to answer is not the solver's.
  void countsNoTimeOfQuestions() {
    start();
    // The limit is one second and the answer takes 1.2, so the solve could not finish if the
    // waiting were counted.
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.TIMLIM = 1; }));
    type("DATA: C = ?; ENDDATA MAX = C * X; X <= 4;");
    answer("Talmo Runtime Input", [&](QDialog& question) {
      const double before = solverFigures().runtime;
      QTest::qWait(1200);
      // The figure stands still during the question, so both readings are the same and not merely
      // close.
      QCOMPARE(solverFigures().runtime, before);
      question.findChild<QLineEdit*>()->setText("5");
      question.accept();
    });
    pick("TALMO|Solve");
    const QString report = text(window("Solution Report - TALMO1"));
    // The model was solved to its end in spite of the limit: 5 * 4 = 20.
    QVERIFY2(report.contains("20.00000"), qPrintable(report));
    const QRegularExpressionMatch time =
        QRegularExpression("Elapsed runtime seconds: +([0-9.]+)").match(report);
    QVERIFY(time.hasMatch() && time.captured(1).toDouble() < 1);
  }

  void explainsErrors() {
    start();
    type("MAX = 20*A + 30*C; A <= 60; C <= 50;\nA + 2*C <= 120 +;");
    answer("TALMO Error Message", [&](QDialog& error) {
      picture(error, "error-in-model");
      // This error already ends the run, so there is nothing left to interrupt.
      QVERIFY(!button(error, "Interrupt"));
      // Copying leaves the window open, hence the accept() after it.
      press(error, "Copy");
      error.accept();
    });
    pick("TALMO|Solve");
    const QString copied = QGuiApplication::clipboard()->text(), line(80, '-');
    // The copied text lies between two lines of 80 dashes, with the error code at its head and the
    // faulty row within.
    QVERIFY(copied.startsWith(line + "\n [Error Code:   11]\n\n"));
    QVERIFY(copied.endsWith('\n' + line + '\n'));
    QVERIFY(copied.contains("A + 2*C <= 120 +;"));
  }

  // A model's own statements solve: the error window can stop them.
  void pausesAndInterrupts() {
    start();
    type("SUBMODEL M: MAX = X; X <= 4; ENDSUBMODEL\n"
         "CALC: @PAUSE( 'Look ', 'here'); @SOLVE( M); @PAUSE( 'Not seen'); ENDCALC");
    answer("Talmo Pause", [&](QDialog& pause) {
      QVERIFY(textOf(pause).contains("Look here"));
      picture(pause, "pause");
      press(pause, "Resume");
    });
    // The model goes on after Resume, solves M and comes to its second pause. Rejecting that one
    // interrupts the run, and the error window is the last to be answered.
    answer("Talmo Pause", [&](QDialog& pause) { pause.reject(); });
    answer("TALMO Error Message", [](QDialog& error) { error.accept(); });
    pick("TALMO|Solve");
  }

  // An error in one of a model's own solves: the user may not want the others any more.
  void interruptsFromTheErrorWindow() {
    start();
    // X can't be at most 4 and at least 5, so the first solve fails. No answer is registered for a
    // pause, because the interrupt has to stop the run before it gets there.
    type("SUBMODEL M: MAX = X; X <= 4; X >= 5; ENDSUBMODEL\nCALC: @SOLVE( M); @SOLVE( M); @PAUSE( 'Not "
         "seen'); ENDCALC");
    answer("TALMO Error Message", [&](QDialog& error) {
      QVERIFY(textOf(error).contains("No feasible solution found."));
      // The question opens on top of the error window, so its answer is registered while that
      // window is being handled.
      answer("TALMO", [&](QDialog& question) {
        QVERIFY(textOf(question).contains("Interrupt the Solver?"));
        QTest::qWait(100); // nobody is faster, and the engine looks at the interrupt less often
        press(question, "Yes");
      });
      press(error, "Interrupt");
    });
    answer("TALMO Error Message", [&](QDialog& error) {
      QVERIFY(textOf(error).contains("A user interrupt occurred."));
      // With the interrupt already reported, the button isn't offered again.
      QVERIFY(!button(error, "Interrupt"));
      error.accept();
    });
    pick("TALMO|Solve");
  }

  void asksForPasswordsInAMaskedField() {
    start();
    type("MAX = X; X <= 4;");
    pick("TALMO|Generate|Don't Display Model");
    // The password is asked for twice in a row, so two answers are needed.
    for (int i = 0; i < 2; ++i)
      answer("TALMO", [&](QDialog& question) {
        auto* field = question.findChild<QLineEdit*>();
        QCOMPARE(field->echoMode(), QLineEdit::Password);
        field->setText(QString(300, 's'));
        // The field takes at most 199 characters and cuts off the rest of the 300.
        QCOMPARE(field->text().size(), 199);
        field->setText("s3cret");
        picture(question, "password");
        question.accept();
      });
    QVERIFY(session().giveLine("HIDE"));
    QTRY_VERIFY(session().isFree());
    QTRY_VERIFY(findCommandWindow());
    // What goes into the masked field must not be repeated in the command window.
    QVERIFY(!text(findCommandWindow()).contains("s3cret"));
  }

  void offersTheBestSolutions() {
    start();
    QVERIFY(session().run([](ENGINESTATE& state) {
      state.options.KBESTS = 3;
      state.options.STAWIN = 0;
    }));
    type("SETS: I /1..4/: V, W, X; ENDSETS\nDATA: V = 4 5 7 8; W = 3 4 5 6; ENDDATA\n"
         "MAX = TOTAL; TOTAL = @SUM( I: V * X); @SUM( I: W * X) <= 10; @FOR( I: @BIN( X));");
    pick("TALMO|Solve");
    QTRY_VERIFY(!mainWindow().tools().isEmpty());
    // The offer has to be the only tool window, as it is taken from the front of the list.
    QDialog& offer = *mainWindow().tools().first();
    QCOMPARE(offer.windowTitle(), "K-Best Solution Selection");
    auto* list = offer.findChild<QTreeWidget*>();
    QStringList rows;
    for (int i = 0; i < list->topLevelItemCount(); ++i)
      rows << list->topLevelItem(i)->text(1).trimmed() + ' ' + list->topLevelItem(i)->text(2).trimmed();
    // The weights may sum to 10. Items 2 and 4 weigh 10 and give 5 + 8 = 13. Items 2 and 3 give 5
    // + 7 = 12, as do 1 and 4 with 4 + 8. TOTAL equals the objective, so both columns show the
    // same number.
    QCOMPARE(rows, QStringList({"13 13", "12 12", "12 12"}));
    picture(offer, "k-best");

    // The first row is selected already, so there are now two. View opens a report for each of
    // them, while Select takes just one and is grey.
    list->topLevelItem(2)->setSelected(true);
    QVERIFY(!button(offer, "Select")->isEnabled());
    press(offer, "View");
    window("Solution Report - TALMO1 - Solution 1");
    QVERIFY(text(window("Solution Report - TALMO1 - Solution 3")).contains("12.00000"));
    // As a chart, when the last solution was shown as one.
    mainWindow().bringToFront(window("Talmo Model - TALMO1"));
    answer("Solution Report or Chart", [&](QDialog& dialog) {
      dialog.findChild<QComboBox*>()->setEditText("X");
      press(dialog, "Chart");
      dialog.accept();
    });
    pick("TALMO|Solution");
    press(offer, "View");
    const auto* chart = qobject_cast<ChartWindow*>(window("Talmo Chart - TALMO1 - Solution 3: X (bar)"));
    // X has one value for each of the four members of I.
    QCOMPARE(chart->data().values.size(), 4);
    offer.findChild<QComboBox*>()->setEditText("NOTHING");
    // A name that the model doesn't have gives N/A in the list and no error.
    QCOMPARE(list->topLevelItem(0)->text(2), "N/A");

    // Making a row the current one drops the earlier selection, so Select can be used again. It
    // brings up that solution and ends the offer.
    list->setCurrentItem(list->topLevelItem(1));
    press(offer, "Select");
    QVERIFY(text(mainWindow().top()).contains("12.00000"));
    QTRY_VERIFY(mainWindow().tools().isEmpty());

    // Solutions end with the model that they belong to.
    Document* model = window("Talmo Model - TALMO1");
    mainWindow().bringToFront(model);
    pick("TALMO|Solve");
    QTRY_VERIFY(!mainWindow().tools().isEmpty());
    mainWindow().bringToFront(model);
    type("MAX = Y; Y <= 1;");
    // Generating the new text replaces the model in the engine. The offer is still open, but its
    // solutions no longer belong to anything, so View explains this and the offer closes.
    pick("TALMO|Generate|Don't Display Model");
    answer("TALMO", [&](QDialog& box) {
      QVERIFY(textOf(box).contains("solutions are gone"));
      box.accept();
    });
    press(offer, "View");
    QVERIFY(offer.isHidden());
  }
};

GUI_TEST(QuestionsTest)
#include "questions_test.moc"
