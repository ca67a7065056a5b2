// Menus, toolbar, status bar and the commands that arrange windows.
#include <QDir>
#include <QLabel>
#include <QLineEdit>
#include <QMdiSubWindow>
#include <QMenu>
#include <QMenuBar>
#include <QMimeData>
#include <QRadioButton>

#include "engine/core/option_state.h"
#include "gui/shell/command_state.h"
#include "gui/shell/document_area.h"
#include "gui/shell/status_bar.h"
#include "tests/gui/gui_test.h"

// Drives the main window through its menu paths and commands, then reads back which commands can
// be picked, what the status bar says and how the windows lie. Each test that needs the program
// calls start() and goes on with pick(), type() or insert(), and the state comes from
// mainWindow(), session() and model(). A modal dialog holds up the pick that opens it, so its
// answer() is registered beforehand. The order of documents(), front window first, is what
// titles() and several tests compare. Changes that come through the event loop are awaited with
// QTRY_VERIFY or a short wait.
class MenusTest : public GuiTest {
  Q_OBJECT

  // The commands that can be picked now, for all that the rules say.
  QSet<Command> enabled() {
    // The situation is judged anew at each call, so the set holds only for that moment and has to
    // be fetched again after a window opens, closes or changes.
    QSet<Command> set;
    for (const CommandRow& row : COMMANDS)
      if (commandState(row.command, mainWindow().situation()).enabled) set << row.command;
    return set;
  }

  QStringList titles() {
    // The order matters to the callers: the window in front comes first, the one at the back last.
    QStringList list;
    for (Document* document : mainWindow().documents()) list << document->windowTitle();
    return list;
  }

  // A pane that is off stays visible as a disabled label, so barShows("MOD", false) asks for a
  // grey MOD and not for a missing one. To check that a text is gone, negate the call.
  bool barShows(const QString& text, bool lit = true) {
    for (auto* label : mainWindow().bar().findChildren<QLabel*>())
      if (label->text() == text && label->isVisible() && label->isEnabled() == lit) return true;
    return false;
  }

  void errorsIntoReports() {
    // With ERRDLG at 0 an interrupted solve puts its message into the report, and no error dialog
    // has to be answered for it. It has to be set before the solve starts.
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.ERRDLG = 0; }));
  }

  // The text goes in at the caret and what is there stays, so the caret ends behind it.
  void insert(const QString& text) { model()->editor().insertPlainText(text); }

private Q_SLOTS:
  // A letter in a command's string means that it has to be enabled in that situation, and a letter
  // left out that it has to be grey. Interrupt with "b" must be grey in seven of the eight
  // situations, and SelectFont with its empty string in all of those checked. The situations are
  // then brought about one after the other, each from the state that the last one left.
  void greysWhatMakesNoSense() {
    using enum Command;
    // n: no window, e: an empty model, m: a model, s: solved, b: while it is solved, r: a report, p: a
    // picture
    const std::map<Command, QString> rules = {
        {Solve, "msbr"},     {DisplayModel, "ms"}, {Generate, "ms"},       {NonlinearRows, "ms"},
        {Dual, "ms"},        {Scenario, "ms"},     {Debug, "ms"},          {DeterministicEquivalent, "ms"},
        {Statistics, "ms"},  {ExportMps, "ms"},    {ExportMpi, "ms"},      {Look, "ms"},
        {Picture, "ms"},     {Solution, "s"},      {Range, "s"},           {Interrupt, "b"},
        {GoToLine, "msbr"},  {SelectFont, ""},     {LogOutput, "nemsbrp"}, {MatchParenthesis, "msbr"},
        {SendToBack, "srp"}, {Tile, "srp"},        {CloseAll, "emsbrp"},   {StatusWindow, "nemsbrp"},
        {Save, "emsbr"},     {Paste, "emsbr"},     {SaveAs, "emsbr"},      {PrintPreview, "emsbr"},
        {Browser, "emsb"},
    };
    // Deviations are gathered, one line each, so that a single run names them all and not just the
    // first.
    QString seen;
    // Compares both ways: Solve with "msbr" is reported if it is grey at 'm' and also if it can be
    // picked at 'n'. Commands without a rule are passed over.
    auto check = [&](char situation) {
      QSet<Command> now = enabled();
      for (const CommandRow& row : COMMANDS)
        if (rules.contains(row.command) &&
            now.contains(row.command) != rules.at(row.command).contains(situation))
          seen += QString(row.text) + ' ' + situation + '\n';
    };
    // The program starts with one empty model, which is why 'e' can be checked before anything is
    // picked, and closing it gives 'n'.
    start();
    check('e');
    pick("File|Close");
    check('n');
    pick("File|New");
    type("MAX = X; X <= 4;");
    check('m');
    pick("TALMO|Solve");
    window("Solution Report - TALMO1");
    check('r');
    // The solved model lies behind its report and is thus the last document. In front again, it
    // counts as solved.
    mainWindow().bringToFront(mainWindow().documents().last());
    check('s');
    // A bare document of the picture kind is enough here, as the rules look at the situation and
    // no chart has to be drawn.
    mainWindow().show(new Document(WINDOW_PICTURE));
    check('p');
    mainWindow().closeAll();
    pick("File|New");
    type(LONGMODEL);
    errorsIntoReports();
    // The timer is set before the pick because picking Solve comes back only when the solve is
    // over. The check runs meanwhile from the event loop, and the interrupt then ends the long
    // model.
    QTimer::singleShot(1000, this, [&] {
      check('b');
      session().interrupt();
    });
    pick("TALMO|Solve");
    QVERIFY2(seen.isEmpty(), qPrintable(seen));
  }

  void greysMenusWithoutUse() {
    start();
    // A submenu is enabled or greyed when its parent is about to show. The signal is therefore
    // sent by hand first, and only then is the submenu looked up. Titles are compared without the
    // '&' that marks their key.
    auto usable = [&](const QString& parent, const QString& name) {
      for (QMenu* menu : mainWindow().menuBar()->findChildren<QMenu*>())
        if (menu->title().remove('&') == parent) Q_EMIT menu->aboutToShow();
      for (QMenu* menu : mainWindow().menuBar()->findChildren<QMenu*>())
        if (menu->title().remove('&') == name) return menu->isEnabled();
      // A menu that isn't found counts as unusable. The round with a written model expects true,
      // so a wrong name fails there.
      return false;
    };
    for (bool written : {false, true}) {
      if (written) type("MAX = X; X <= 4;");
      QCOMPARE(usable("File", "Export"), written);
      QCOMPARE(usable("TALMO", "Generate"), written);
    }
  }

  void hasOneKeyForEachEntry() {
    start();
    QList<QMenu*> menus = mainWindow().menuBar()->findChildren<QMenu*>();
    // Without this an empty list of menus would pass the loop unchecked.
    QVERIFY(menus.size() > 5);
    for (QMenu* menu : menus) {
      QStringList keys;
      for (const QAction* action : menu->actions()) {
        // The key is the letter behind the '&': "Save &As" gives "a". Without an '&', indexOf
        // gives -1 and the first letter is taken. Such an entry isn't checked itself, but its
        // letter is noted and counts against later entries.
        QString text = action->text(), key = text.mid(text.indexOf('&') + 1, 1).toLower();
        if (text.contains('&')) QVERIFY2(!keys.contains(key), qPrintable(menu->title() + ": " + text));
        keys << key;
      }
    }
    QStringList shortcuts;
    for (const CommandRow& row : COMMANDS) {
      const QString keys = row.keys.sequence().toString();
      // Commands without a shortcut give an empty text, which may repeat.
      QVERIFY2(keys.isEmpty() || !shortcuts.contains(keys), qPrintable(keys));
      shortcuts << keys;
    }
    // One known shortcut has to turn up, or a table without any keys would pass as free of
    // duplicates.
    QVERIFY(shortcuts.contains("Ctrl+H"));
  }

  void showsWhereTheCaretIs() {
    start();
    QVERIFY(barShows("For help, press F1"));
    QVERIFY(barShows("MOD", false));
    insert("MAX = X;\nX <= 4;\n");
    // Each of the two lines ends with a line break, so the caret stands at the start of the third.
    QVERIFY(barShows("Ln 3, Col 1"));
    QVERIFY(barShows("MOD"));
    pick("Edit|Select All");
    // While something is selected, the pane doesn't give the caret's position.
    QVERIFY(!barShows("Ln 3, Col 1"));
    QVERIFY(barShows("OVR", false));
    QTest::keyClick(&model()->editor(), Qt::Key_Insert);
    QVERIFY(barShows("OVR"));
    // A locked pane keeps its text against status tips, which Qt sends when the pointer is over a
    // menu entry. The same tip is sent again after unlocking, to show that only the lock held it
    // back.
    mainWindow().lockPane("Working...");
    QStatusTipEvent tip("Saves the window's text");
    QApplication::sendEvent(&mainWindow(), &tip);
    QVERIFY(barShows("Working..."));
    mainWindow().unlockPane();
    QApplication::sendEvent(&mainWindow(), &tip);
    QVERIFY(barShows("Saves the window's text"));
    type("MAX = X; X <= 4;");
    pick("TALMO|Generate|Display Nonlinear Rows"); // there are none to report
    // The message may arrive after the pick has returned, so the event loop gets a moment to bring
    // it.
    QTest::qWait(50);
    QVERIFY(barShows("All rows of the model are linear."));
    // At this setting the solve leaves no report, so the bar has to say that it is done.
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.TERSEO = 2; }));
    pick("TALMO|Solve");
    QTest::qWait(50);
    QVERIFY(barShows("The solver is done. Option TERSEO keeps its report back."));
  }

  void tellsTheTimeAndTheProgress() {
    // Hours below ten are padded with a blank to keep the width, midnight is hour 0 and noon
    // already counts as pm.
    QCOMPARE(clockText({0, 7}), " 0:07 am");
    QCOMPARE(clockText({12, 30}), "12:30 pm");
    QCOMPARE(clockText({13, 5}), " 1:05 pm");
    // The bar's range is half the total, and so are the positions: 2500 of 100000 gives 1250. A
    // move that isn't worth drawing gives -1, as 2501 does just after 2500.
    ProgressSteps steps(100000);
    QCOMPARE(steps.range(), 50000);
    QCOMPARE(steps.move(2499), -1);
    QCOMPARE(steps.move(2500), 1250);
    QCOMPARE(steps.move(2501), -1);
    QCOMPARE(steps.move(100000), 50000);
  }

  void arrangesWindows() {
    start();
    pick("File|New");
    pick("File|New");
    // Each new window comes to the front, so the newest leads the list.
    QCOMPARE(titles(), (QStringList{"Talmo Model - TALMO3", "Talmo Model - TALMO2", "Talmo Model - TALMO1"}));
    pick("Window|Send To Back");
    QCOMPARE(titles(), (QStringList{"Talmo Model - TALMO2", "Talmo Model - TALMO1", "Talmo Model - TALMO3"}));
    // The keyboard has to follow to the window that is now in front.
    QVERIFY(model()->editor().hasFocus());
    // The number in the entry is the window's place in the current order, where TALMO1 has become
    // the second.
    pick("Window|2 Talmo Model - TALMO1");
    QCOMPARE(titles().first(), "Talmo Model - TALMO1");

    for (const char* style : {"Horizontal", "Vertical"}) {
      answer("Tile Windows", [&](QDialog& dialog) {
        picture(dialog, "tile");
        press(dialog, style);
        dialog.accept();
      });
      pick("Window|Tile");
      QSize area = mainWindow().area().viewport()->size();
      for (Document* document : mainWindow().documents()) {
        QSize size = document->parentWidget()->size();
        // Turning both sizes lets one comparison serve both styles. In an area of 900 by 600,
        // Horizontal expects 900 by 200. For Vertical the turned area is 600 by 900, so the turned
        // window has to be 600 by 300, that is 300 wide and 600 high. The 3 is the number of open
        // windows.
        if (*style == 'V') size.transpose();
        QSize expected = *style == 'V' ? area.transposed() : area;
        QCOMPARE(size, QSize(expected.width(), expected.height() / 3));
      }
      // Tiling moves the windows but must leave their order alone.
      QCOMPARE(titles().first(), "Talmo Model - TALMO1");
    }
  }

  // Commands and keys belong to the window that one sees.
  void leavesMinimisedWindowsAlone() {
    start();
    type("MAX = X; X <= 4;");
    pick("File|New");
    type("MAX = Y; Y <= 50;");
    Document* second = mainWindow().top();
    // The document sits inside a subwindow, and it is this parent that is minimised, moved and
    // sized.
    second->parentWidget()->showMinimized();
    QTRY_VERIFY(this->model()->editor().hasFocus());
    QCOMPARE(titles(), (QStringList{"Talmo Model - TALMO1", "Talmo Model - TALMO2"}));
    pick("TALMO|Solve");
    // The model still visible has its maximum at 4. A 50 would mean that the minimised one was
    // solved.
    QVERIFY(text(mainWindow().top()).contains(" 4.000000"));
    pick("TALMO|Solve"); // the report's model
    // Solving from a report solves its model once more, and the new report gets a number to tell
    // it from the first.
    QCOMPARE(mainWindow().top()->windowTitle(), "Solution Report - TALMO1 (2)");
    pick("File|Close");
    pick("File|Close");
    QCOMPARE(mainWindow().top()->windowTitle(), "Talmo Model - TALMO1");
    // With both windows minimised there is no window in front, so commands that need one have to
    // be grey and top() is null.
    mainWindow().top()->parentWidget()->showMinimized();
    QTRY_VERIFY(!canPick("TALMO|Solve") && !canPick("File|Close"));
    QVERIFY(!mainWindow().top());
    mainWindow().bringToFront(second);
    QCOMPARE(mainWindow().top(), second);
  }

  void opensWindowsWhereNoneLies() {
    start();
    type("MAX = X; X <= 4;");
    Document* model = mainWindow().top();
    pick("TALMO|Solve");
    Document* report = mainWindow().top();
    const int width = report->parentWidget()->width();
    mainWindow().resize(mainWindow().size() * 2); // as when it gets its place at the start
    // Subwindows grow with the area. The main window is doubled, and half as much again is asked
    // for, which leaves room for frames and rounding.
    QTRY_VERIFY(report->parentWidget()->width() > width * 3 / 2);
    mainWindow().close(model);
    pick("File|New");
    // Closing the model leaves the report as the only window, and the new one must not cover it
    // exactly.
    QVERIFY(mainWindow().top()->parentWidget()->pos() != report->parentWidget()->pos());
  }

  // Beside the menus: whoever has a report in front would close the model behind it.
  void hasButtonsForTheWindowInFront() {
    start();
    // The buttons sit in the menu bar's right corner and belong to a model in front. They have to
    // vanish when a report comes up and return when it is closed.
    auto shown = [] { return mainWindow().menuBar()->cornerWidget(Qt::TopRightCorner)->isVisible(); };
    QTRY_VERIFY(shown());
    type("MAX = X; X <= 4;");
    Document* model = mainWindow().top();
    pick("TALMO|Solve");
    QTRY_VERIFY(mainWindow().top() != model && !shown());
    pick("File|Close");
    QTRY_VERIFY(mainWindow().top() == model && shown());
  }

  void returnsToTheWindowUsedBefore() {
    start();
    type("MAX = X; X <= 4;");
    Document* model = mainWindow().top();
    pick("TALMO|Solve");
    // The model now becomes the window used last before the second report, ahead of the first
    // report.
    mainWindow().bringToFront(model);
    pick("TALMO|Solve");
    pick("File|Close"); // the second report
    QCOMPARE(mainWindow().top(), model);
    // The local variable hides the method of the same name, hence the this->.
    QVERIFY(this->model()->editor().hasFocus());
  }

  void closesAllUpToTheFirstThatStays() {
    start();
    for (int i = 2; i <= 4; ++i) pick("File|New");
    mainWindow().bringToFront(window("Talmo Model - TALMO2"));
    // Only TALMO2 is changed, so it is the only one that asks about saving.
    insert("X");
    // This puts TALMO4 in front with TALMO2 next to it. The question then comes before another
    // window is closed, and after Cancel all four are still there.
    mainWindow().bringToFront(window("Talmo Model - TALMO4"));
    answer("TALMO", [&](QDialog& question) {
      QVERIFY(textOf(question).contains("Save changes to Talmo Model - TALMO2?"));
      press(question, "Cancel");
    });
    mainWindow().perform(Command::CloseAllExceptThis); // from the editor's own menu
    QCOMPARE(titles().size(), 4);
    answer("TALMO", [&](QDialog& question) { press(question, "No"); });
    pick("Window|Close All");
    QCOMPARE(titles().size(), 0);
    QVERIFY(!canPick("Window|Close All"));
    // A tool dialog alone is enough to make Close All available again, though no document is left.
    QDialog tool(&mainWindow()); // such as the one that shows how the solver gets on
    tool.show();
    pick("Window|Close All");
    QVERIFY(tool.isHidden());
  }

  void keepsTheDatabaseUser() {
    start();
    // The first round finds the name empty and enters it, the second has to find it again. The
    // password must not be readable in either round.
    for (const char* before : {"", "ann"}) {
      answer("Database User Info", [&](QDialog& dialog) {
        QList<QLineEdit*> fields = dialog.findChildren<QLineEdit*>();
        QCOMPARE(fields[0]->text(), before);
        dialog.activateWindow();
        QTRY_VERIFY(fields[0]->hasFocus());
        QVERIFY(!fields[1]->displayText().contains("s3cret"));
        fields[0]->setText("ann");
        fields[1]->setText("s3cret");
        QTest::keyClick(fields[1], Qt::Key_Return);
      });
      pick("File|Database User Info");
    }
  }

  void refusesMuchWhileTheSolverWorks() {
    start();
    type(LONGMODEL);
    Document* busy = mainWindow().top();
    // A second, idle model shows that only the busy one is protected: it can be closed during the
    // solve.
    pick("File|New");
    Document* other = mainWindow().top();
    mainWindow().bringToFront(busy);
    errorsIntoReports();
    int refusals = 0;
    // One answer for each of the five refused calls below: Exit, closing the main window, Range,
    // Look and closing the busy model.
    for (int i = 0; i < 5; ++i)
      answer("TALMO Error Message", [&](QDialog& error) {
        refusals += textOf(error).contains("Talmo is busy");
        error.accept();
      });
    // Stays false if the timer never gets its turn during the solve.
    bool done = false;
    QTimer::singleShot(1000, this, [&] {
      mainWindow().perform(Command::Exit);
      mainWindow().close();
      mainWindow().perform(Command::Range);
      mainWindow().perform(Command::Look);
      mainWindow().area().close(busy);
      done = mainWindow().isVisible() && busy->isVisible() && mainWindow().area().close(other);
      // The interrupt comes a second later, so that all the refusals happen while the solver is
      // still at work.
      QTimer::singleShot(1000, this, [] { session().interrupt(); });
    });
    pick("TALMO|Solve");
    QVERIFY(done);
    QCOMPARE(refusals, 5);
    QVERIFY(text(window("Solution Report - TALMO1")).contains("interrupt"));
    // The busy model and its report remain, the idle model was closed.
    QCOMPARE(titles().size(), 2);
    QTRY_VERIFY(barShows("For help, press F1"));
  }

  void opensDroppedFiles() {
    start();
    write("a.tmt", "MAX = X;");
    QMimeData files;
    files.setUrls({QUrl::fromLocalFile(QDir::current().filePath("a.tmt"))});
    // In a scrolling editor the viewport receives the drag events, not the editor itself.
    QWidget* target = model()->editor().viewport();
    QDragEnterEvent enter({5, 5}, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(target, &enter);
    // In a real drag Qt delivers the drop only to a target that accepted the entering, so this is
    // checked on its own.
    QVERIFY(enter.isAccepted());
    QDropEvent drop({5, 5}, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(target, &drop);
    QCOMPARE(text(window("Talmo Model (Text Only) - a")), "MAX = X;");
  }
};

// A class with Q_OBJECT that is defined in a source file needs its moc output included there,
// after the class.
GUI_TEST(MenusTest)
#include "menus_test.moc"
