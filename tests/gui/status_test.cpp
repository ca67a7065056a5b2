// The window that shows how the solver gets on.
#include <QGroupBox>
#include <QLabel>
#include <QScreen>
#include <QSpinBox>

#include "engine/core/codes.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "gui/runs/status_window.h"
#include "tests/gui/gui_test.h"

// Compares the labels of the status window with what the engine has told. The figures come either
// from a real solve or from progress calls that a slot makes itself through the session, which
// allows values that a solve would hardly give. The window takes them over with a delay, so the
// slots wait for a text with QTRY macros where they can't expect it at once. The window is
// searched for anew at each look, because it opens and closes during the tests.
class StatusTest : public GuiTest {
  Q_OBJECT

  QDialog* status() {
    // Only the beginning of the title is fixed, as the name of the model follows it. Null means
    // that the window is closed, which the slots use as a check of its own.
    for (QDialog* tool : mainWindow().tools())
      if (tool->windowTitle().startsWith("Talmo 15.0 Solver Status")) return tool;
    return nullptr;
  }

  // What stands behind a label, or in the group of this title.
  QString shown(const QString& group, const QString& label = "") {
    // The window has to be open here. A value is found through the buddy of its label; without a
    // label, the first text in the group counts.
    for (auto* box : status()->findChildren<QGroupBox*>()) {
      const QList<QLabel*> texts = box->findChildren<QLabel*>();
      if (box->title() != group) continue;
      if (label.isEmpty()) return texts.first()->text();
      for (const QLabel* text : texts)
        if (text->text() == label) return qobject_cast<QLabel*>(text->buddy())->text();
    }
    return "nothing";
  }

  void engineTells(const std::function<void()>& work) {
    // A failing QVERIFY leaves only this helper: the slot that called it goes on, though it counts
    // as failed.
    QVERIFY(session().ask([&](ENGINESTATE&) { work(); }));
  }

private Q_SLOTS:
  void showsTheSolvedModel() {
    start();
    QVERIFY(!status());
    mainWindow().setGeometry(0, 0, 300, 200); // smaller than the status window
    // Whole numbers make a difference: without @GIN, A = 60 and C = 30.5 would give 2115, while A
    // = 59 and C = 31 give the 2110 expected below.
    type("MAX = 20*A + 30*C; A <= 60; C <= 50; A + 2*C <= 121; @GIN( A); @GIN( C);");
    pick("Window|Status Window");
    pick("TALMO|Solve");
    window("Solution Report - TALMO1");
    QVERIFY(status()); // it was asked for
    QVERIFY(mainWindow().screen()->geometry().contains(status()->pos()));
    QCOMPARE(status()->windowTitle(), "Talmo 15.0 Solver Status [TALMO1]");
    QCOMPARE(shown("Variables", "Total:"), "2");
    QCOMPARE(shown("Variables", "Integers:"), "2");
    QCOMPARE(shown("Solver Status", "Model Class:"), "PILP");
    QCOMPARE(shown("Solver Status", "State:"), "Global Opt");
    QCOMPARE(shown("Solver Status", "Objective:"), "2110");
    pick("Window|Status Window");
    QVERIFY(!status());
  }

  void writesFiguresAsTheyAreRead() {
    // 3725.4 seconds are 1 hour, 2 minutes and 5 seconds; the fraction is dropped. The hours may
    // take more than two digits and don't turn into days.
    QCOMPARE(runtimeText(3725.4), "01:02:05");
    QCOMPARE(runtimeText(360000), "100:00:00");
    start();
    pick("Window|Status Window");
    engineTells([] {
      int figures[16] = {15, 1};
      // The negative zero has to appear as 0 without its sign, and 1e200 counts as no value, hence
      // the dots.
      double values[16] = {-0.0, 1e200, 7, 7}; // the last two are for solvers with steps
      NWATSUPC(nullptr, figures, values);
    });
    QTRY_COMPARE(shown("Solver Status", "Objective:"), ". . .");
    QCOMPARE(shown("Solver Status", "Infeasibility:"), "0");
    QCOMPARE(shown("Solver Status", "State:"), "Unknown");
    QCOMPARE(shown("Extended Solver Status", "Best Obj:"), ". . .");
    QCOMPARE(shown("Extended Solver Status", "Steps:"), ". . .");
  }

  void looksAtTheSolverNowAndThen() {
    start();
    pick("Window|Status Window");
    status()->findChild<QSpinBox*>()->setValue(1);
    const QString before = shown("Variables", "Total:");
    // This changes the figure but not yet the window, which still shows the old total after 100
    // ms.
    engineTells([] { STATUPD(nullptr, STATUS_VARIABLES, 17); });
    QTest::qWait(100);
    QCOMPARE(shown("Variables", "Total:"), before);
    // The negative code makes the window look at once. It then shows the 17 from the call before,
    // too, well ahead of its next regular look.
    engineTells([] { STATUPD(nullptr, -STATUS_INTEGERS, 5); });
    QTRY_COMPARE_WITH_TIMEOUT(shown("Variables", "Total:"), "17", 500);
    engineTells([] { STATUPD(nullptr, STATUS_VARIABLES, 18); });
    QTRY_COMPARE(shown("Variables", "Total:"), "18");
  }

  void interruptsTheSolver() {
    start();
    type(LONGMODEL);
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.ERRDLG = 0; }));
    answer("TALMO", [&](QDialog& question) { press(question, "Yes"); });
    QTimer watch; // until the solver is at work
    connect(&watch, &QTimer::timeout, this, [&] {
      // The times can be compared as texts, because their fields have leading zeros. A closed
      // window is ruled out first, since shown() needs an open one.
      if (!status() || shown("Variables", "Nonlinear:") != "1500" ||
          shown("Elapsed Runtime (hh:mm:ss)") <= "00:00:02")
        return;
      // Stopped before the button is pressed, so that a later tick can't press it again.
      watch.stop();
      picture(*status(), "status-running");
      picture(mainWindow(), "window-running");
      press(*status(), "Interrupt Solver");
    });
    watch.start(100);
    pick("TALMO|Solve");
    QVERIFY(text(window("Solution Report - TALMO1")).contains("interrupt"));
    QTRY_VERIFY(!status()); // it doesn't cover the report
  }
};

GUI_TEST(StatusTest)
#include "status_test.moc"
