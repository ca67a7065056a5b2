// What a window shows, exports and solves is its own model: its text, its folder and its files.
#include <QDir>

#include "engine/core/option_state.h"
#include "engine/reports/list_tables.h"
#include "engine/solver/SOLVER.h"
#include "gui/documents/model_file.h"
#include "gui/runs/model_run.h"
#include "gui/views/matrix_picture.h"
#include "gui/views/outline.h"
#include "tests/gui/gui_test.h"

namespace {

// The largest X is the number in limit.txt, so a result tells which folder was read: 6 for p, 600
// for q. The file name is relative on purpose.
const char* const LIMITED = "MODEL:\nDATA: L = @FILE( 'limit.txt'); ENDDATA\nMAX = X;\n[CAP] X <= L;\nEND\n";

} // namespace

// Opens, solves and exports models whose results differ by folder, text or key, so that a number
// in a report shows where it came from. writeFolders lays out the files, take runs a script to its
// end, bring chooses the window, and solved solves the model in front and returns its report. Most
// tests let a script or another window use the engine in between and then check that the window's
// own model still gives its own result.
class SameModelTest : public GuiTest {
  Q_OBJECT

  // The same model in two folders, with other data, and a script that solves it in the second.
  void writeFolders() {
    // Folder r gets the model but no limit.txt, for the case in which the data is missing.
    for (const char* folder : {"p", "q", "r"}) {
      QDir().mkdir(folder);
      write(QString(folder) + "/m.tmt", LIMITED);
    }
    write("p/limit.txt", "6");
    write("q/limit.txt", "600");
    write("q/job.tms", QByteArray("TERSE\n") + LIMITED + "GO\nSMPS here.mps\n");
  }

  void take(const QString& script) {
    QVERIFY(session().takeScript(QFileInfo(script).absoluteFilePath().toStdString()));
    // takeScript returns before the script is done, so the events are kept going until the engine
    // is free.
    QTRY_VERIFY(session().isFree());
    QCoreApplication::processEvents(); // what it has printed comes to the front
  }

  TextDocument* bring(const QString& file) { // "": the only model
    for (Document* document : mainWindow().documents())
      if (isModelKind(document->kind()) && (file.isEmpty() || document->path.endsWith(file)))
        mainWindow().bringToFront(document);
    // model() is expected to be the window just brought forward. With an empty name every model
    // matches and the last one wins, so that is of use only while there is one.
    return model();
  }

  QString solved() { // what the report says that comes
    // A solve that fails opens no window, and the one on top would then be the model itself.
    // Comparing the counts tells the two cases apart.
    const qsizetype windows = mainWindow().documents().size();
    pick("TALMO|Solve");
    return mainWindow().documents().size() > windows ? text(mainWindow().top()) : "nothing";
  }

private Q_SLOTS:
  void readsItsFilesAnew() {
    writeFolders();
    start({"p/m.tmt", "q/m.tmt"});
    bring("p/m.tmt");
    QVERIFY(solved().contains(" 6.000000"));
    // Both files are called m.tmt, so the title has to name the folder as well.
    QCOMPARE(mainWindow().top()->windowTitle(), "Solution Report - m in p");
    bring("q/m.tmt");
    QCOMPARE(model()->windowTitle(), "Talmo Model (Text Only) - m in q");
    pick("TALMO|Generate|Display Model");
    QVERIFY2(text(mainWindow().top()).contains("600"), qPrintable(text(mainWindow().top())));
    // The file changes while the model stays open. The export must read it again, giving 77 and
    // not 6, and must put out.mps in the model's folder, p.
    write("p/limit.txt", "77");
    runModel(*bring("p/m.tmt"), RUN_EXPORTMPS, "out.mps");
    QVERIFY2(read("p/out.mps").contains("77"), read("p/out.mps"));
  }

  void tellsOfChangesThatItHasNotRead() {
    writeFolders();
    start({"p/m.tmt"});
    // The 7 goes in before the 6, so the window holds 76 while the file still holds 6. Solving has
    // to say so and use the 6; after saving, the result is 76.
    openFile("p/limit.txt")->editor().insertPlainText("7");
    bring("p/m.tmt");
    answer("TALMO", [&](QDialog& message) {
      QVERIFY(textOf(message).contains("limit.txt"));
      message.accept();
    });
    QVERIFY(solved().contains(" 6.000000"));
    QVERIFY(openFile("p/limit.txt")->save());
    bring("p/m.tmt");
    QVERIFY(solved().contains(" 76.00000"));
  }

  void isLeftAloneByScripts() {
    writeFolders();
    start({"p/m.tmt"});
    // The second round starts with a solved model, so it also shows that a script's run takes away
    // the solution the window had.
    for (int i = 0; i < 2; ++i) {
      // Without this, the file left by the first round would satisfy the second.
      QFile::remove("here.mps");
      take("q/job.tms");
      // The script lies in q and reads its data there, hence 600, but what it writes goes to the
      // current folder.
      QTRY_VERIFY2(QFile::exists("here.mps"), "written where the program was started");
      QVERIFY(read("here.mps").contains("600"));
      bring("p/m.tmt");
      QVERIFY(!canPick("TALMO|Solution"));
      QVERIFY(solved().contains(" 6.000000"));
      bring("p/m.tmt");
      QVERIFY(canPick("TALMO|Solution"));
    }
    // The error must name the file that r lacks. What solved returns is of no interest here.
    answer("TALMO Error Message", [&](QDialog& error) {
      QVERIFY(textOf(error).contains("limit.txt"));
      error.accept();
    });
    openFile("r/m.tmt"); // where there is no such file
    solved();
  }

  // A script that ends without RVRT has its output in a file; what a window solves stands in windows.
  void showsItsReportsWhateverScriptsHaveDiverted() {
    start();
    type("MAX = Z; Z <= 3;");
    write("run.tms", "DIVERT out.txt\nMODEL:\nMAX = X; X <= 4;\nEND\nGO\n");
    take("run.tms");
    bring("");
    QVERIFY(solved().contains(" 3.000000"));
    // Only now is the diversion ended, so that out.txt can be read. It must hold the script's 4
    // and not the window's 3.
    QVERIFY(session().giveLine("RVRT"));
    QTRY_VERIFY(QFile::exists("out.txt"));
    QVERIFY(read("out.txt").contains(" 4.000000"));
    QVERIFY(!read("out.txt").contains(" 3.000000"));
  }

  void staysWhatItIsWhenAScriptHasOtherSyntax() {
    start();
    type("MAX = Z;\nZ <= 3;");
    write("run.tms", "MODEL:\nMAX 20 X + 30 Y\nST\nX <= 50\nX + 2 Y <= 120\nEND\nGO\n");
    answer("TALMO", [&](QDialog& question) { press(question, "Yes"); });
    take("run.tms");
    // X takes its limit of 50, which leaves 70 for 2 Y, so Y is 35 and the objective is 20 * 50 +
    // 30 * 35 = 2050.
    QVERIFY(text(window("Command Window")).contains("2050."));
    bring("");
    QVERIFY(solved().contains(" 3.000000"));
  }

  void outlinesItself() {
    start();
    type("[A] MAX = Z; Z <= 3;");
    pick("TALMO|Solve");
    bring("");
    pick("TALMO|Browser");
    auto* outline = model()->findChild<OutlineView*>();
    // The outline is filled some time after the command, hence the wait.
    QTRY_COMPARE(outline->model()->rowCount(outline->model()->index(0, 0)), 2);
    // This model also has a row A, so a report that went by the name alone would find the script's
    // row and show 4.
    write("run.tms", "TERSE\nMODEL:\n[A] MAX = Y; Y <= 4;\nEND\nGO\n");
    take("run.tms");
    const auto rows = outline->model()->index(0, 0, outline->model()->index(0, 0));
    // Selects an item two levels below the top, the first child of the first child, for the report
    // to work on.
    outline->setCurrentIndex(outline->model()->index(0, 0, rows));
    answer("TALMO Error Message", [&](QDialog& refusal) {
      QVERIFY2(textOf(refusal).contains("not solved"), qPrintable(textOf(refusal)));
      refusal.accept();
    });
    outline->report(REPORT_ROW, false);
    const qsizetype windows = mainWindow().documents().size();
    answer("TALMO Error Message", [&](QDialog& refusal) {
      QVERIFY2(textOf(refusal).contains("not available"), qPrintable(textOf(refusal)));
      refusal.accept();
    });
    outline->showSolution(); // one message, no report
    QCOMPARE(mainWindow().documents().size(), windows);
    // Whatever reports are open, none may show the script's value as if it were this window's.
    for (Document* document : mainWindow().documents())
      if (document->kind() == WINDOW_REPORT)
        QVERIFY2(!text(document).contains("4.0000"), qPrintable(text(document)));
  }

  void tellsMistakesInTheOutlineWhereverReportsGo() {
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.OROUTE = 1; }));
    type("MAX = X;\nX <= = 3;");
    pick("TALMO|Browser");
    auto* outline = model()->findChild<OutlineView*>();
    // A model without mistakes has two entries here, as in outlinesItself; a further one shows
    // that the mistake is listed.
    QTRY_VERIFY(outline->model()->rowCount(outline->model()->index(0, 0)) > 2);
    QVERIFY(!findCommandWindow());
  }

  void ordersThePictureThatIsShown() {
    start();
    type("MAX = 3 * X + 2 * Y; X + Y <= 3;");
    pick("TALMO|Picture");
    auto* matrix = qobject_cast<MatrixPicture*>(mainWindow().top());
    QVERIFY(matrix);
    // This removes the model and leaves its picture, which is used further down.
    delete mainWindow().documents().last()->parentWidget();
    pick("File|New");
    // The new model has the same shape with 7 in place of 3, and solving it makes it the engine's
    // latest. Reordering the old picture must not draw on it.
    type("MAX = 7 * X + 2 * Y; X + Y <= 3;");
    pick("TALMO|Solve");
    const QImage before = matrix->grab().toImage();
    // Ordering one way and back must restore the very same image.
    matrix->permute(1);
    matrix->permute(0);
    QCOMPARE(matrix->grab().toImage(), before);
  }

  void solvesHiddenModels() {
    start();
    qputenv("TALMO_15_HIDE_KEY_FILE", "hide.key");
    write("hide.key", QByteArray(56, 'k'));
    // Eight seats allow four chairs, which is the 4 expected from the hidden model.
    write("hide.tms", "MODEL:\nMAX = NUMBER_OF_CHAIRS; NUMBER_OF_CHAIRS <= NUMBER_OF_SEATS / 2; "
                      "NUMBER_OF_SEATS = 8;\nEND\nHIDE secret\nsecret\nSAVE hidden.tmt\n");
    take("hide.tms");
    QVERIFY(QFile::exists("hidden.tmt"));
    openFile("hidden.tmt");
    QVERIFY(solved().contains(" 4.000000"));
    bring("hidden.tmt");
    QVERIFY(canPick("TALMO|Solution"));
    // The file was saved under the other key. With this one the model can't be solved, so there is
    // an error and no report.
    write("hide.key", QByteArray(56, 'x'));
    answer("TALMO Error Message", [](QDialog& error) { error.accept(); });
    QCOMPARE(solved(), "nothing");
    // The environment belongs to the whole process, so the setting would carry over into later
    // tests.
    qunsetenv("TALMO_15_HIDE_KEY_FILE");
  }
};

GUI_TEST(SameModelTest)
#include "same_model_test.moc"
