// The dialog that reports or charts a solution.
#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QMessageBox>

#include "gui/charts/chart_window.h"
#include "tests/gui/gui_test.h"

// Solves small models and then works the dialog that turns a solution into a report or a chart.
// solve leaves a solved model with no report window, and choose opens the dialog, lets the test
// fill it in and accepts it. The tests then look at the window that results, or make sure that
// there is none. Expected values follow from the models: each X( I) reaches its limit I, and Y
// stays at 0.
class SolutionTest : public GuiTest {
  Q_OBJECT

  void solve() {
    start();
    type("SETS: P /A, B, C/: X, COST; ENDSETS DATA: COST = 1 2 3; ENDDATA\n"
         "MAX = @SUM( P( I): COST( I) * X( I)) - Y; @FOR( P( I): X( I) <= I); [LOW] Y >= 0;");
    pick("TALMO|Solve");
    // Otherwise window() could find this report in place of the one the dialog makes under the
    // same title.
    delete window("Solution Report - TALMO1")->parentWidget();
  }

  void choose(std::function<void(QDialog&)> what) {
    // The dialog is accepted after the test's own part, so a test only has to make its choices.
    answer("Solution Report or Chart", [what = std::move(what)](QDialog& dialog) {
      what(dialog);
      dialog.accept();
    });
    pick("TALMO|Solution");
  }

  // The fields of names in the order in which they stand: values, axis labels, legend.
  static QComboBox& names(QDialog& dialog, int which = 0) {
    // The fields are told apart by position alone, so which has to be below the number of combo
    // boxes in the dialog.
    return *dialog.findChildren<QComboBox*>()[which];
  }

private Q_SLOTS:
  void reportsTheNamesThatWereChosen() {
    solve();
    choose([&](QDialog& dialog) {
      picture(dialog, "solution-text");
      QVERIFY(names(dialog).findText("LOW") >= 0);
      // Names may be typed in lower case. The misspelt one is mentioned in the report and doesn't
      // keep X out of it.
      names(dialog).setEditText("x tabels");
      press(dialog, "Nonzero Vars and Binding Rows Only");
    });
    const QString report = text(window("Solution Report - TALMO1"));
    QVERIFY2(report.contains("X( C)") && !report.contains("COST") && !report.contains("LOW"),
             qPrintable(report));
    QVERIFY2(report.contains("nothing to list for TABELS.") && report.count("nothing") == 1,
             qPrintable(report));
  }

  void drawsNothingForAMisspeltName() {
    solve();
    const qsizetype before = mainWindow().documents().size();
    // This message comes up after the dialog has been accepted, and so needs an answer of its own.
    answer("TALMO", [](QDialog& box) {
      QVERIFY(textOf(box).contains("no values of TABELS"));
      box.accept();
    });
    choose([&](QDialog& dialog) {
      press(dialog, "Chart");
      names(dialog).setEditText("tabels");
    });
    QCOMPARE(mainWindow().documents().size(), before);
  }

  void isOfTheModelThatWasSolved() {
    solve();
    Document* solved = mainWindow().top();
    pick("File|New");
    Document* other = mainWindow().top();
    type("MAX = Z; Z <= 3;");
    // The new model hasn't been solved, and the solution of the other window must not be offered
    // for it.
    QVERIFY(!canPick("TALMO|Solution") && !canPick("TALMO|Range"));
    mainWindow().bringToFront(solved);
    QVERIFY(canPick("TALMO|Solution"));
    // One more space is enough for the text to differ from what was solved. The user is warned but
    // may still go on to the dialog.
    model()->editor().insertPlainText(" ");
    answer("TALMO Error Message", [&](QDialog& warning) {
      QVERIFY(textOf(warning).contains("nonoptimal"));
      warning.accept();
    });
    choose([&](QDialog& dialog) { press(dialog, "Chart"); });
    delete solved->parentWidget();
    mainWindow().bringToFront(other);
    // With its model deleted, the solution must not pass to the window that remains.
    QVERIFY(!canPick("TALMO|Solution"));
  }

  void putsNamesTogether() {
    solve();
    choose([&](QDialog& dialog) {
      QComboBox& field = names(dialog);
      field.setEditText("X Y");
      // Position 2 lies just before the Y. The chosen name goes in there with a space after it,
      // and the cursor ends up behind it, at 2 + 3 = 5.
      field.lineEdit()->setCursorPosition(2);
      field.showPopup();
      field.view()->setCurrentIndex(field.model()->index(field.findText("LOW"), 0));
      QTest::keyClick(field.view(), Qt::Key_Return);
      QCOMPARE(field.currentText(), "X LOW Y");
      QCOMPARE(field.lineEdit()->cursorPosition(), 5);
    });
    const QString report = text(window("Solution Report - TALMO1"));
    QVERIFY2(report.contains("X( A)") && report.contains("LOW") && !report.contains("COST"),
             qPrintable(report));
  }

  void chartsTheNamesThatWereChosen() {
    solve();
    // Meant for the refusal that the wrong entry further down provokes while the dialog is open.
    answer("TALMO", [](QDialog& refusal) { refusal.accept(); });
    choose([&](QDialog& dialog) {
      auto* nonzero = dialog.findChild<QCheckBox*>();
      // Ticked first, so that the check below shows that Chart clears the box as well as disabling
      // it.
      nonzero->setChecked(true);
      press(dialog, "Chart");
      QVERIFY(!nonzero->isChecked() && !nonzero->isEnabled());
      press(dialog, "Pie");
      names(dialog).setEditText("X");
      // The field is found by the text it starts with, None.
      for (auto* field : dialog.findChildren<QLineEdit*>())
        if (field->text() == "None") {
          field->setText("nothing");
          // The dialog must stay open with the wrong word selected, ready to be typed over. The
          // lower-case none is then accepted.
          dialog.accept(); // refused
          QVERIFY(dialog.isVisible());
          QCOMPARE(field->selectedText(), "nothing");
          field->setText("none");
          break;
        }
      picture(dialog, "solution-chart");
    });
    auto* chart = qobject_cast<ChartWindow*>(mainWindow().top());
    QVERIFY(chart);
    QCOMPARE(chart->message(), CHART_FINE);
    QCOMPARE(chart->data().values, (std::vector<double>{1, 2, 3}));
    picture(*chart, "solution-pie");
  }

  void chartsAVariableThatReadsLikeANumber() {
    start();
    type("MIN = INF; INF >= 3;");
    pick("TALMO|Solve");
    delete window("Solution Report - TALMO1")->parentWidget();
    choose([&](QDialog& dialog) {
      press(dialog, "Chart");
      // Number parsers such as strtod read inf as infinity. Here it has to be taken as the
      // variable, whose smallest value is 3.
      names(dialog).setEditText("inf");
    });
    auto* chart = qobject_cast<ChartWindow*>(mainWindow().top());
    QVERIFY(chart);
    QCOMPARE(chart->data().values, std::vector<double>{3});
  }
};

GUI_TEST(SolutionTest)
#include "solution_test.moc"
