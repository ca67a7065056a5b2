// The engine on its own thread: what the windows can do while it works, and what they can't.
#include <QStatusBar>

#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/output.h"
#include "gui/session/output.h"
#include "tests/gui/gui_test.h"

// Checks what the engine's thread and the windows may do to each other. Work enters by ask, run,
// giveLine or takeScript, and each of them tells by its result whether the engine took it; lines
// and scripts go on after the call returns, so their effects are waited for. Two states are kept
// apart: isFree says that nothing is in progress, while takesLine says that a line may be given,
// which is also true in the middle of a model. The remaining tests follow printed text to the
// command window, a log or a capture.
class SessionTest : public GuiTest {
  Q_OBJECT
  static void nothing(ENGINESTATE&) {}

private Q_SLOTS:
  void leavesTheWindowsAlive() {
    start();
    type(LONGMODEL);
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.ERRDLG = 0; })); // errors into the report
    bool refused = false;
    // All three must refuse at once instead of waiting, or the windows would freeze. The flag also
    // stays false if the run ends within 3 seconds, so the model has to take longer than that.
    QTimer::singleShot(3000, this, [&] {
      refused = !session().isFree() && !session().run(nothing) && !session().ask(nothing);
      session().interrupt();
    });
    // Started before the solve, so that it measures how long the windows stood still during the
    // run.
    Pauses pauses;
    pick("TALMO|Solve");
    QVERIFY(refused);
    QVERIFY(text(window("Solution Report - TALMO1")).contains("A user interrupt occurred."));
    QVERIFY2(pauses.longest() < frozen(), qPrintable(QString::number(pauses.longest())));
    QVERIFY(session().isFree());
  }

  void asksWithinAsk() {
    start();
    int value = 0;
    QVERIFY(session().ask([&](ENGINESTATE& state) {
      state.options.TIMLIM = 7;
      // The inner call comes from work the engine is already doing. It has to run on the spot with
      // the same state, as waiting for the engine would mean waiting for itself.
      QVERIFY(session().ask([&](ENGINESTATE& same) { value = same.options.TIMLIM; }));
    }));
    QCOMPARE(value, 7);
    QCOMPARE(session().options().TIMLIM, 7);
  }

  // Whatever the user clicks while a question stands finds the engine busy.
  void isBusyWhileItAsks() {
    start();
    // Asked once from within ask and once from within run, since both must count as busy.
    for (bool quick : {true, false}) {
      // Starts as true, so the test also fails when the question never appears.
      bool free = true;
      answer("TALMO", [&](QDialog& box) {
        free = session().isFree() || session().ask(nothing) || session().run(nothing);
        box.accept();
      });
      auto question = [](ENGINESTATE&) { SIGBOXF(nullptr, "Done."); };
      QVERIFY(quick ? session().ask(question) : session().run(question));
      QVERIFY(!free);
      QVERIFY(session().isFree());
    }
  }

  void survivesWorkThatFails() {
    start();
    answer("TALMO Error Message", [](QDialog& error) { error.accept(); });
    // run reports that the work was taken, not that it succeeded, so it returns true here. The
    // exception has to end in a message and leave the engine free.
    QVERIFY(session().run([](ENGINESTATE&) { throw std::logic_error("a fault"); }));
    QVERIFY(session().isFree());
  }

  void takesLinesAndScripts() {
    start();
    write("run.tms", "MODEL:\nMAX = X; X <= 4;\nEND\n");
    QVERIFY(session().takeScript("run.tms"));
    // Only the line between MODEL: and END counts.
    QTRY_COMPARE(session().facts().lines, 1);
    QTRY_VERIFY(session().takesLine());
    // A line may carry the prompt's colon, as it does when copied from the window.
    QVERIFY(session().giveLine(": LOOK ALL"));
    // The line occupies the engine from the moment it is given, so a second one is refused until a
    // prompt is due again.
    QVERIFY(!session().takesLine());
    QTRY_VERIFY(text(window("Command Window")).contains("1]MAX = X; X <= 4;"));
    // Model text is no command: the engine counts as busy until END.
    QTRY_VERIFY(session().takesLine());
    QVERIFY(session().giveLine("MODEL:"));
    QTRY_VERIFY(session().takesLine());
    // The engine waits for more model text: it takes lines but isn't free.
    QVERIFY(!session().isFree());
    QVERIFY(session().giveLine("END"));
    QTRY_VERIFY(session().isFree());
  }

  // Nobody may come back to answer it.
  void dropsACommandThatAsks() {
    start();
    type("MAX = X; X <= 4;");
    Document* model = mainWindow().top();
    // END is left out on purpose, so the engine is still waiting for model text when the menu
    // command comes.
    for (const char* line : {"MODEL:", "MAX = Y; Y <= 50;"}) {
      QTRY_VERIFY(session().takesLine());
      QVERIFY(session().giveLine(line));
    }
    openCommandWindow();
    QTRY_VERIFY(session().takesLine() && !session().isFree());
    mainWindow().bringToFront(model);
    pick("TALMO|Solve");
    QVERIFY(text(window("Solution Report - TALMO1")).contains(" 4.000000"));
    // The unfinished model is given up with a message, and the ordinary prompt returns.
    QTRY_VERIFY(text(findCommandWindow()).endsWith("disregarded.\n: "));
    // The engine now holds the model from the window, with X, and nothing of the Y that was typed.
    QVERIFY(session().giveLine("LOOK ALL"));
    QTRY_VERIFY(text(findCommandWindow()).contains("1]MAX = X; X <= 4;"));
  }

  // A menu command may print while the user is typing a line.
  void leavesTheTypedLineWhole() {
    start();
    QTextDocument* typed = openCommandWindow()->editor().document();
    QTRY_COMPARE(typed->toPlainText(), ": ");
    QTextCursor caret(typed);
    caret.movePosition(QTextCursor::End);
    caret.insertText("LOOK");
    QVERIFY(session().run([](ENGINESTATE& state) { WRITELINE(state, state.io.DIVERTFILE, "Something."); }));
    // The output goes in above the prompt, and the half-typed word stays behind it.
    QTRY_COMPARE(typed->toPlainText(), "Something.\n: LOOK");
  }

  void takesPastedLinesOneAfterTheOther() {
    start();
    Editor& editor = openCommandWindow()->editor();
    QTRY_VERIFY(session().takesLine());
    QCoreApplication::processEvents(); // its prompt is on the way
    for (const char* lines :
         {"MODEL:\nMAX = X;\nX <= 3;\nEND\nGO", "DBPWD s3cret\n: SET TERSEO 2\nSET OROUTE 1\n"}) {
      // The first text has no newline after GO, so Enter completes that line; the second ends with
      // one, so Enter meets an empty line.
      editor.insertPlainText(lines);
      QTest::keyClick(&editor, Qt::Key_Return);
      QTRY_VERIFY(session().isFree() && typedLine() == ": ");
    }
    const QString shown = editor.toPlainText();
    // Inside a model the prompt is a question mark, elsewhere a colon. The pasted colon before SET
    // isn't shown twice, and DBPWD appears without its argument.
    const QStringList order = {": MODEL:\n? MAX = X;\n? X <= 3;\n? END\n: GO\n",
                               "3.000000",
                               ": DBPWD\n",
                               ": SET TERSEO 2\n",
                               "TERSEO",
                               ": SET OROUTE 1\n",
                               "OROUTE"};
    qsizetype place = 0;
    // Each search starts where the last part was found, so the parts must also stand in this
    // order.
    for (const QString& part : order)
      QVERIFY2((place = shown.indexOf(part, place)) >= 0, qPrintable(part + shown));
    QVERIFY(!shown.contains("s3cret"));

    // The window drops old lines, but the engine must still get them all, which the count at the
    // end proves.
    const int many = session().options().WNLINE + 100; // more than the window keeps
    editor.insertPlainText("MODEL:\n" + QString("X >= 1;\n").repeated(many) + "END");
    QTest::keyClick(&editor, Qt::Key_Return);
    QTRY_VERIFY_WITH_TIMEOUT(session().isFree() && typedLine() == ": ", 60000);
    QCOMPARE(session().facts().lines, many);
  }

  // As on any terminal: Enter may come before the prompt, or while the engine still works.
  void takesLinesTypedAhead() {
    start();
    Editor& editor = openCommandWindow()->editor();
    auto enter = [&](const char* line) {
      editor.insertPlainText(line);
      QTest::keyClick(&editor, Qt::Key_Return);
    };
    // None of these waits for a prompt. The listing below must still show each line behind the
    // prompt it belongs to.
    enter("MODEL:");
    enter("MAX = X; X <= 3;");
    enter("END");
    enter("LOOK ALL");
    QVERIFY(session().run([&](ENGINESTATE& state) {
      // The work runs on the engine's thread, but Qt lets only the main thread touch widgets, so
      // the typing is handed over.
      Session::onWindows([&] { enter("SET TERSEO 1"); });
      WRITELINE(state, state.io.DIVERTFILE, "Something.");
    }));
    QTRY_VERIFY(editor.toPlainText().contains("TERSEO") && session().isFree() && typedLine() == ": ");
    const QString shown = editor.toPlainText();
    QVERIFY2(shown.contains(": MODEL:\n? MAX = X; X <= 3;\n? END\n: LOOK ALL\n\n MODEL:\n1]MAX = X;"),
             qPrintable(shown));
    QVERIFY2(shown.contains("\n: SET TERSEO 1\n") && shown.count("Something.\n") == 1, qPrintable(shown));
  }

  void logsCommandsButNoPasswords() {
    start({"/Lrun.log"});
    // The second line is the marker: once it is in the log, the password line has been dealt with
    // and its absence means something.
    for (const char* line : {": DBPWD s3cret", ": WIDTH 90"}) {
      QTRY_VERIFY(session().takesLine());
      QVERIFY(session().giveLine(line));
    }
    QTRY_VERIFY(read("run.log").contains("WIDTH 90"));
    QVERIFY(!read("run.log").contains("s3cret"));
    QVERIFY(!findCommandWindow()); // the log takes the text
  }

  void closesALogThatIsFull() {
    // On Linux every write to this device fails as if the disk were full.
    start({"/L/dev/full"});
    answer("TALMO Error Message", [&](QDialog& error) {
      QVERIFY(textOf(error).contains("LOG file"));
      error.accept();
    });
    QVERIFY(session().giveLine("COMMANDS"));
    QTRY_VERIFY(!output().hasLog());
    window("Command Window"); // takes what the log can't
    // The message has to be gone before the test ends, not merely shown.
    QTRY_VERIFY(!QApplication::activeModalWidget());
  }

  void keepsOutputThatIsCaptured() {
    start();
    std::string outer, inner;
    QVERIFY(session().run([&](ENGINESTATE& state) {
      // Captures nest: the inner one takes only what is printed until its own end, and the outer
      // one then goes on without that text.
      output().beginCapture();
      WRITELINE(state, state.io.DIVERTFILE, "before");
      output().beginCapture();
      WRITELINE(state, state.io.DIVERTFILE, "within");
      inner = output().endCapture();
      WRITELINE(state, state.io.DIVERTFILE, "after");
      outer = output().endCapture();
    }));
    QCOMPARE(inner, "within\n");
    QCOMPARE(outer, "before\nafter\n");
    QVERIFY(!findCommandWindow());
  }

  void keepsOnlyTheLastLines() {
    start();
    Pauses pauses;
    QVERIFY(session().run([](ENGINESTATE& state) {
      for (int i = 1; i <= 200000; ++i)
        WRITELINE(state, state.io.DIVERTFILE, "line " + std::to_string(i) + std::string(60, '.'));
    }));
    // The window fills after the work is done, so this waits for the last line to end; no prompt
    // follows here.
    QTRY_VERIFY(findCommandWindow() && typedLine() == "");
    QString shown = text(findCommandWindow());
    QVERIFY(shown.count('\n') <= session().options().WNLINE);
    // The newest line must be there in full, from its start to its newline.
    QVERIFY(shown.contains("\nline 200000" + QString(60, '.') + '\n'));
    QVERIFY2(pauses.longest() < frozen(), qPrintable(QString::number(pauses.longest())));
  }
};

GUI_TEST(SessionTest)
#include "session_test.moc"
