// Runs of a model other than its solution, and how the solver is stopped.
#include <QDir>
#include <QFileDialog>
#include <QMessageBox>
#include <QSpinBox>

#include "engine/core/option_state.h"
#include "tests/gui/gui_test.h"

// Runs reports, exports and interruptions through the menus, as a user would, on models that are
// typed in or opened from a file. Reports go through reportOf, which reads a report and removes
// its window, so that the next command starts from the model again. Answers to dialogs have to be
// set up before the command that opens them, because pick comes back only when the dialog or the
// run is over. For the same reason, whatever happens in the middle of a solve is put on a timer
// first.
class RunsTest : public GuiTest {
  Q_OBJECT

  void set(int OPTIONSTATE::*option, int value) {
    // A pointer to member lets one helper set any int option. The value is written within ask, in
    // the engine's own state, and a refusal fails the test.
    QVERIFY(session().ask([&](ENGINESTATE& state) { state.options.*option = value; }));
  }

  // Picks the command for the model and takes the report that it opens.
  QString reportOf(const char* command, const QString& title) {
    // Relies on the model being last in documents(), which holds as long as every earlier report
    // has been removed as below.
    mainWindow().bringToFront(mainWindow().documents().last());
    pick(command);
    Document* report = window(title);
    // The text is copied first, since report is gone once its parent is deleted.
    const QString written = text(report);
    picture(*report, title);
    // Deleting the parent widget takes the document with it, so a later report with the same title
    // can't be mistaken for this one.
    delete report->parentWidget();
    return written;
  }

private Q_SLOTS:
  void reportsWhatTheMenuOffers() {
    start();
    type("MODEL:\nMAX = 20*A + 30*C;\n[LINE] A <= 60;\nC <= 50;\nA + 2*C <= 120;\nEND\n");
    set(&OPTIONSTATE::DUALCO, 2);
    // The text isn't needed here; going through reportOf still removes the window before the other
    // commands run.
    reportOf("TALMO|Solve", "Solution Report - TALMO1");
    const struct {
      const char *command, *title, *expected;
    } runs[] = {
        {"TALMO|Range", "Range Report - TALMO1", "Allowable"},
        {"TALMO|Generate|Display Model", "Generated Model Report - TALMO1", "[LINE]"},
        {"TALMO|Generate|Dual Model", "Generated Dual Model Report - TALMO1", "MIN"},
        {"TALMO|Model Statistics", "Talmo Model Stats - TALMO1", "Rows="},
    };
    for (const auto& run : runs) {
      const QString report = reportOf(run.command, run.title);
      QVERIFY2(report.contains(run.expected), qPrintable(report));
    }
    // No X is both at most 4 and at least 5, so the debugger has a conflict to name.
    type("MAX = X; X <= 4; X >= 5;");
    const QString conflict = reportOf("TALMO|Debug", "Talmo Debug Report - TALMO1");
    QVERIFY2(conflict.contains("X >= 5"), qPrintable(conflict));
  }

  void listsTheRowsThatWereChosen() {
    start();
    type("! A comment;\nMODEL:\nMAX = A;\nA <= 60;\nEND\n");
    // The answer has to be in place before the command runs, because the dialog holds up the pick.
    auto look = [&](std::function<void(QDialog&)> choose) {
      answer("View Formulation", std::move(choose));
      return reportOf("TALMO|Look", "Model Formulation Report - TALMO1");
    };
    const QString all = look([](QDialog& dialog) { dialog.accept(); });
    // The text has five lines, the comment included, and each is listed behind its number and a
    // bracket, hence five brackets.
    QVERIFY2(all.count("MODEL:") == 1 && all.count(']') == 5, qPrintable(all));
    auto chooses = [&](QDialog& dialog) {
      const QList<QSpinBox*> rows = dialog.findChildren<QSpinBox*>();
      // The row numbers can't be edited until Selected is pressed.
      QVERIFY(!rows[0]->isEnabled());
      press(dialog, "Selected");
      // Raising the first row to 4 takes the last row along, so the range never runs backwards.
      // Row 4 is A <= 60, as the comment counts as row 1.
      rows[0]->setValue(4);
      QCOMPARE(rows[1]->value(), 4);
      picture(dialog, "look");
      dialog.accept();
    };
    QCOMPARE(look(chooses).trimmed(), "4]A <= 60;");
    // The dialog keeps what was chosen.
    QCOMPARE(look([](QDialog& dialog) { dialog.accept(); }).trimmed(), "4]A <= 60;");
  }

  void showsTheScenarioThatWasChosen() {
    start({EXAMPLES "/newspapers.tmt"});
    answer("Generate Scenario", [](QDialog& dialog) {
      dialog.findChild<QSpinBox*>()->setValue(2);
      dialog.accept();
    });
    const QString scenario =
        reportOf("TALMO|Generate|Scenario", "Generated Scenario Model Report - newspapers");
    QVERIFY2(scenario.contains("SOLD <= 60"), qPrintable(scenario));
  }

  void exportsModelFiles() {
    start();
    type("MAX = 20*A + 30*C; A <= 60; C <= 50; A + 2*C <= 120;");
    for (const QString type : {"MPS", "MPI"}) {
      const QString file = "out." + type.toLower();
      // The first round cancels the dialog, which must leave no file behind.
      answer("Export " + type + " File...", [](QDialog& dialog) { dialog.reject(); });
      pick("File|Export|" + type + " Format");
      QVERIFY(!QFile::exists(file));
      answer("Export " + type + " File...", [&](QDialog& dialog) {
        // The name is given without a suffix, yet out.mps or out.mpi is looked for below: the
        // export has to add it.
        qobject_cast<QFileDialog*>(&dialog)->selectFile(QDir::current().filePath("out"));
        dialog.accept();
      });
      pick("File|Export|" + type + " Format");
      QVERIFY(read(file).size() > 100);
    }
    QVERIFY(read("out.mps").contains("ROWS"));
  }

  void stopsTheSolverWhenAsked() {
    start();
    type(LONGMODEL);
    set(&OPTIONSTATE::ERRDLG, 0);
    // The answers are used in this order: No goes to the question at 500 ms, after which the
    // solver works on, and Yes to the one at 1000 ms, which ends the run.
    answer("TALMO", [&](QDialog& question) { press(question, "No"); });
    answer("TALMO", [&](QDialog& question) {
      QVERIFY(textOf(question).contains("Interrupt the Solver?"));
      press(question, "Yes");
    });
    QTimer::singleShot(0, this, [&] { pick("TALMO|Solve"); }); // a key pressed twice asks nothing
    QTimer::singleShot(500, this, [&] { pick("TALMO|Solve"); });
    QTimer::singleShot(1000, this, [&] { pick("TALMO|Interrupt"); });
    pick("TALMO|Solve");
    QVERIFY(text(window("Solution Report - TALMO1")).contains("interrupt"));
  }

  // What is typed there mustn't land in the report.
  void leavesTheWindowInFrontWhereSomebodyWorks() {
    start();
    type(LONGMODEL);
    set(&OPTIONSTATE::ERRDLG, 0);
    const Document* other = nullptr;
    // While the solver works, the user opens a new model. The run is then interrupted directly,
    // without a question, and its report must open behind the new window.
    QTimer::singleShot(500, this, [&] {
      pick("File|New");
      other = mainWindow().top();
      session().interrupt();
    });
    pick("TALMO|Solve");
    QVERIFY(text(window("Solution Report - TALMO1")).contains("interrupt"));
    QCOMPARE(mainWindow().top(), other);
    QTRY_VERIFY(model()->editor().hasFocus()); // the status window may just have closed

    // Now the model being solved is itself the window in front, and it is typed into every 100 ms
    // until the run ends. The report must not come before it.
    type(LONGMODEL);
    QTimer writer;
    connect(&writer, &QTimer::timeout, this, [&] { model()->editor().insertPlainText(" "); });
    writer.start(100);
    QTimer::singleShot(500, this, [&] { session().interrupt(); });
    pick("TALMO|Solve");
    QCOMPARE(mainWindow().top(), other);
  }

  void closesTheQuestionWithTheRun() {
    start();
    type(LONGMODEL);
    set(&OPTIONSTATE::ERRDLG, 0);
    bool closed = false;
    // This handler presses no button. The dialog can finish only because the run ends beneath it,
    // and the flag records that it did.
    answer("TALMO", [&](QDialog& question) {
      connect(&question, &QDialog::finished, this, [&] { closed = true; });
      session().interrupt(); // as the status window does
    });
    QTimer::singleShot(500, this, [&] { pick("TALMO|Interrupt"); });
    pick("TALMO|Solve");
    QVERIFY(closed);
  }
};

GUI_TEST(RunsTest)
#include "runs_test.moc"
