// A model, solved by menu.
#include <QDir>

#include "tests/gui/gui_test.h"

// Takes models from typed text and from files through the Solve entry of the menu and looks for
// the optimum in the text of the report window. Each slot calls start() itself, since what stands
// on the command line differs.
class SolveTest : public GuiTest {
  Q_OBJECT
private Q_SLOTS:
  void reportsTheOptimum() {
    start();
    type("MAX = 20*A + 30*C; A <= 60; C <= 50; A + 2*C <= 120;");
    pick("TALMO|Solve");
    QString report = text(window("Solution Report - TALMO1"));
    for (const char* expected : {"Global optimal solution found.", " 2100.000", " 60.00000", " 30.00000"})
      QVERIFY2(report.contains(expected), qPrintable(report));
    // The model and its report make two; a command window would be a third.
    QCOMPARE(mainWindow().documents().size(), 2); // no command window
  }

  void solvesAFileAsItStands() {
    start({QFINDTESTDATA("../../examples/production.tmt")});
    pick("TALMO|Solve");
    QVERIFY(text(window("Solution Report - production")).contains(" 1520.000"));
  }

  void findsFilesBesideTheModel() {
    QDir().mkdir("models");
    write("costs.txt", "5 ~");
    write("models/costs.txt", "7 ~");
    write("models/a.tmt", "DATA: C = @FILE( 'costs.txt'); ENDDATA MAX = C * X; X <= 2;");
    start({"models/a.tmt"});
    pick("TALMO|Solve");
    // With X at 2, the 7 in models/costs.txt gives 14; the 5 in the current folder would give 10.
    QVERIFY(text(window("Solution Report - a")).contains(" 14.00000"));
    pick("File|New"); // a model without a file: where the program was started
    type("DATA: C = @FILE( 'costs.txt'); ENDDATA MAX = C * X; X <= 2;");
    pick("TALMO|Solve");
    QVERIFY(text(mainWindow().top()).contains(" 10.00000"));
  }
};

GUI_TEST(SolveTest)
#include "solve_test.moc"
