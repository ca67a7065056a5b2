// Start and end of the program: command line, scripts, unsaved texts.
#include <QProcess>

#include "gui/start_up.h"
#include "tests/gui/gui_test.h"

// Checks what the program opens, reports and writes between its start and its end. Some slots
// start the window within the test, one calls only the function that reads the arguments, and one
// runs the program as a process and judges it by exit code and log. Files are written before the
// start, because the program reads them while it starts; for the same reason the answer to an
// expected dialog is set up beforehand.
class StartTest : public GuiTest {
  Q_OBJECT
  QStringList titles() {
    QStringList list;
    for (Document* document : mainWindow().documents()) list << document->windowTitle();
    // Sorted, so that the comparisons don't depend on the order in which the windows stand.
    list.sort();
    return list;
  }

private Q_SLOTS:
  void opensANewModel() {
    start();
    QCOMPARE(titles(), QStringList{"Talmo Model - TALMO1"});
    for (QWidget* widget : QApplication::topLevelWidgets())
      if (widget->windowType() == Qt::SplashScreen) picture(*widget, "splash");
    picture(mainWindow(), "start");
  }

  void opensWhatTheCommandLineNames() {
    write("a.tmt", "MAX = X;");
    write("b.tmt", "MAX = Y;");
    answer("TALMO Error Message", [&](QDialog& error) {
      QVERIFY(textOf(error).contains("missing.tmt"));
      error.accept();
    });
    // A switch may have its file in the next argument, as /O here, or joined to it, as -O. The
    // missing file costs a message, but not the two others.
    start({"a.tmt", "/O", "b.tmt", "-Omissing.tmt"});
    QCOMPARE(titles(), (QStringList{"Talmo Model (Text Only) - a", "Talmo Model (Text Only) - b"}));
  }

  void tellsErrorsOfTheConfiguration() {
    write("TALMO.CNF", "TIMLIM= abc\n");
    answer("TALMO Error Message", [&](QDialog& error) {
      QVERIFY(textOf(error).contains("reading configuration file"));
      error.accept();
    });
    start();
  }

  void readsArguments() {
    write("Omega.tmt", "");
    QDir().mkdir("models");
    QString missing = QDir::currentPath() + "/models/missing.tmt";
    // An absolute path begins with a slash like a switch, but has to stay a file, while -X
    // vanishes. In the last case /Lb replaces /La, and Omega.tmt is a file although it begins with
    // the letter of a switch.
    const struct {
      QStringList given, files;
      QString log, script;
    } cases[] = {
        {{"/llog.txt", "-T", "run.tms"}, {}, "log.txt", "run.tms"},
        {{"-L log.txt", "/O\"my model.tmt\"", "x.tmt"}, {"my model.tmt", "x.tmt"}, "log.txt", ""},
        {{"-X", missing}, {missing}, "", ""},
        {{"/La", "/Lb", "Omega.tmt"}, {"Omega.tmt"}, "b", ""},
    };
    for (const auto& c : cases) {
      Arguments read = readArguments(c.given);
      QCOMPARE(read.files, c.files);
      QCOMPARE(read.log, c.log);
      QCOMPARE(read.script, c.script);
    }
  }

  // As a user starts it, with a process of its own.
  void runsAScriptToItsEnd() {
    write("run.tms", "MODEL:\nMAX = 20*A + 30*C; A <= 60; C <= 50; A + 2*C <= 120;\nEND\nGO\nQUIT\n");
    write("run.log", "old\n");
    QProcess program;
    for (const bool alone : {false, true}) { // AUTOTM.DAT comes first
      write("AUTOTM.DAT", alone ? "SET TIMLIM 77\nQUIT\n" : "SET TIMLIM 77\n");
      program.start(TALMO15, alone ? QStringList{"/Lrun.log"} : QStringList{"/Lrun.log", "/Trun.tms"});
      QVERIFY(program.waitForFinished(60000));
      QCOMPARE(program.exitCode(), 0);
      const QByteArray log = read("run.log");
      // Alone, the QUIT in AUTOTM.DAT ends the program before it has a model, so 2100.000 must be
      // missing; otherwise run.tms follows and the number must be there.
      QVERIFY2(log.contains("TIMLIM") && log.contains("2100.000") == !alone, log);
      QVERIFY(!log.contains("old"));
    }
  }

  void staysWhenTheUserCancelsQuit() {
    struct Unsaved : Document {
      Unsaved() : Document(WINDOW_DATA) {}
      // Refuses twice, as cancels goes from 2 to 1 and 0, and agrees from the third call on, at
      // -1: QUIT and the first Exit fail, the second Exit succeeds.
      bool mayClose() override { return --cancels < 0; }
      int cancels = 2;
    };
    start();
    type("MAX = X; X <= 4;");
    Document* unsaved = mainWindow().show(new Unsaved);
    QVERIFY(session().giveLine("QUIT"));
    QTRY_VERIFY(session().isFree());
    pick("File|Exit");
    QVERIFY(session().isFree());
    QVERIFY(mainWindow().isVisible());
    mainWindow().bringToFront(mainWindow().documents().last());
    pick("TALMO|Solve");
    window("Solution Report - TALMO1");
    QVERIFY(unsaved->isVisible());
    pick("File|Exit");
    QTRY_VERIFY(!mainWindow().isVisible());
  }
};

GUI_TEST(StartTest)
#include "start_test.moc"
