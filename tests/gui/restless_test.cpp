// A restless user, who picks, clicks, types and closes whatever there is, mostly while the engine works. The
// program has to live on until he leaves it.
//   TALMO_SECONDS  how long he stays; for more than 240, QTEST_FUNCTION_TIMEOUT has to allow it
//   TALMO_SEED     makes another user of him
//   TALMO_TRACE    tells what he does
//   TALMO_SCREEN   shows it on the screen
#include <QAbstractButton>
#include <QFileDialog>
#include <QMenu>
#include <QMessageBox>
#include <QRandomGenerator>
#include <QWindow>

#include <cstdio>

#include "engine/core/kept.h"
#include "gui/options/option_sheet.h"
#include "tests/gui/gui_test.h"

// Lets random choices work the program until a set time is over, and passes if it then ends by
// itself with exit code 0. act() is the heart: it sets a timer for its next turn, then serves an
// open menu, a modal dialog or the windows, in this order. As dialogs and solves run event loops
// of their own, these turns nest, and depth_ keeps count. Once leaves() is true, the same
// functions turn to escaping, declining and closing, until leave() can shut the main window.
class RestlessTest : public GuiTest {
  Q_OBJECT

  static constexpr const char* MODELS[] = {
      // generated after a while
      "SETS: S /1..20/: X, C; ENDSETS CALC: @FOR( S( I): C( I) = 1 + @MOD( 7 * I, 5)); T = @TIME();\n"
      "@WHILE( @TIME() #LT# T + 1.5: N = 1); ENDCALC MAX = @SUM( S: C * X); [CAP] @SUM( S: X) <= 9;",
      "SETS: S /1..4/: V, W, X; ENDSETS DATA: V = 4 5 7 8; W = 3 4 5 6; ENDDATA CALC: T = @TIME();\n"
      "@WHILE( @TIME() #LT# T + 0.3: N = 1); @SET( 'KBESTS', 3); ENDCALC\n"
      "MAX = @SUM( S: V * X); @SUM( S: W * X) <= 10; @FOR( S: @BIN( X));",
      "SETS: S /A, B, C/: X; ENDSETS DATA: X = 4 2 7; ENDDATA CALC: @FOR( S( I): @CHARTBAR( 'Some', 'S', "
      "'X',\n"
      "'X', X); @CHARTPIE( 'More', 'X', X)); T = @TIME(); @WHILE( @TIME() #LT# T + 0.5: N = 1); ENDCALC",
      "MAX = 20 * A + 30 * C; A <= 60; C <= 50; A + 2 * C <= 120;",
      "MAX = X; X <= 3 +;",
      "DATA: N = ?; ENDDATA CALC: @PAUSE( 'Well?'); ENDCALC MAX = X; X <= N;",
      LONGMODEL};

  // All choices come from this one generator, so a seed repeats the sequence of draws, though not
  // the engine's timing.
  QRandomGenerator chance_;
  QElapsedTimer clock_;
  // In milliseconds, measured by clock_ from just before the first act().
  qint64 stay_ = 0;
  int depth_ = 0; // dialogs, menus and runs within each other

  template <class LIST>
  auto& oneOf(LIST& list) {
    // bounded() leaves out its upper limit, so the index fits, but the list must not be empty.
    // Callers check those that may be.
    return list[chance_.bounded(int(std::size(list)))];
  }
  bool happens(double share) { return chance_.generateDouble() < share; }
  bool leaves() const { return clock_.elapsed() > stay_; }

  static void tell(const char* what, const QString& which = {}) {
    if (qEnvironmentVariableIsSet("TALMO_TRACE")) std::fprintf(stderr, "%s %s\n", what, qPrintable(which));
  }

  // Events go into the queue, as those of a real user: the program comes to them when it has time.
  static void press(QWidget* widget, int key, Qt::KeyboardModifiers modifiers = {}) {
    tell("key", QKeySequence(key | int(modifiers)).toString());
    QWindow* window = widget->window()->windowHandle();
    // Key codes below Key_Escape are those of characters, so Key_A gives "A". Return, F5 and the
    // like lie above and carry no text, and neither do keys with Ctrl.
    const QString text = key < Qt::Key_Escape && !modifiers ? QString(QChar(key)) : "";
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
      if (window) qt_handleKeyEvent(window, type, key, modifiers, text);
  }

  void click(QWidget* widget, Qt::MouseButton button) {
    // The limit is at least 1, so that a widget without any size still gives a place, namely 0.
    const QPoint place(chance_.bounded(std::max(widget->width(), 1)),
                       chance_.bounded(std::max(widget->height(), 1)));
    tell(button == Qt::RightButton ? "right click" : "click", widget->metaObject()->className());
    QWindow* window = widget->window()->windowHandle();
    const QPoint global = widget->mapToGlobal(place), local = widget->mapTo(widget->window(), place);
    const int now = int(clock_.elapsed());
    // A widget that hasn't been shown may have no native window yet, and then there is nothing to
    // send the click to.
    if (!window) return;
    qt_handleMouseEvent(window, local, global, button, button, QEvent::MouseButtonPress, {}, now);
    // At the release no button is held any more, hence the empty state beside the button that
    // caused it.
    qt_handleMouseEvent(window, local, global, {}, button, QEvent::MouseButtonRelease, {}, now);
  }

  void useMenu(QWidget* menu) {
    constexpr int KEYS[] = {Qt::Key_Return, Qt::Key_Return, Qt::Key_Right, Qt::Key_Escape};
    // Goes down by 0 to 8 entries. Return stands twice among the keys and so ends half of the
    // visits.
    for (int steps = leaves() ? 0 : chance_.bounded(9); steps > 0; --steps) press(menu, Qt::Key_Down);
    press(menu, leaves() ? Qt::Key_Escape : oneOf(KEYS));
  }

  void useDialog(QDialog* dialog) {
    tell("dialog", dialog->windowTitle());
    // When it is time to go, No gives up unsaved text. Rejecting the question would keep the
    // window open, and the end would never come.
    if (auto* question = qobject_cast<QMessageBox*>(dialog); question && leaves())
      if (QAbstractButton* no = question->button(QMessageBox::No)) return no->click();
    // The options sheet is turned away each time, which keeps the engine's options from being
    // changed through it.
    if (leaves() || dynamic_cast<OptionSheet*>(dialog) || happens(0.3)) return dialog->reject();
    const QList<QAbstractButton*> buttons = dialog->findChildren<QAbstractButton*>();
    if (auto* files = qobject_cast<QFileDialog*>(dialog)) { // nowhere else than in the test's folder
      // Only fills in the name; the Return at the end of the function confirms it.
      files->selectFile(QDir::current().filePath(happens(0.5) ? "one.tmt" : "two.tm4"));
    } else if (!buttons.isEmpty() && happens(0.4)) {
      return click(oneOf(buttons), Qt::LeftButton);
    }
    press(dialog, Qt::Key_Return);
  }

  void useWindows() {
    constexpr int KEYS[] = {Qt::Key_W, Qt::Key_W, Qt::Key_Tab, Qt::Key_Z, Qt::Key_N, Qt::Key_S};
    const QList<Document*> documents = mainWindow().documents();
    // Without any document the main window itself takes the right click.
    QWidget* place = documents.isEmpty() ? static_cast<QWidget*>(&mainWindow()) : oneOf(documents);
    const QList<QDialog*> tools = mainWindow().tools();
    if (!tools.isEmpty() && happens(0.1)) return useDialog(oneOf(tools));
    // One draw decides: 40 percent commands, 15 right clicks, 10 left clicks, 10 keys with Ctrl,
    // 10 plain keys, 10 new text and 5 interrupts.
    const double choice = chance_.generateDouble();
    if (choice < 0.4) {
      const CommandRow& row = oneOf(COMMANDS);
      // Exit is left out when the session could be free, as it might end the run before its time.
      // While the engine is busy it is tried.
      if (row.command == Command::Exit && session().canBeFree()) return;
      if (!QString(row.menu).startsWith("TALMO") && happens(0.5)) return; // there the engine works
      tell("command", row.text);
      mainWindow().action(row.command)->trigger();
    } else if (choice < 0.55) {
      click(place, Qt::RightButton);
    } else if (choice < 0.65) {
      click(&mainWindow(), Qt::LeftButton);
    } else if (choice < 0.75) {
      press(&mainWindow(), oneOf(KEYS), Qt::ControlModifier);
    } else if (choice < 0.85) {
      press(&mainWindow(), happens(0.5) ? Qt::Key_F5 : Qt::Key_A);
    } else if (choice < 0.95) {
      // Text needs a model in front, so one is made if a report, a picture or nothing is there.
      if (!topModel()) newModel();
      tell("text");
      type(oneOf(MODELS));
    } else {
      tell("interrupt");
      session().interrupt();
    }
  }

  // Called again on each turn: a running solve is interrupted every time, and the window is closed
  // only when the session can be free.
  void leave() {
    session().interrupt();
    if (session().canBeFree()) mainWindow().close();
  }

  void act() {
    // At this depth nothing new is begun, but menus and dialogs are still answered and leaving
    // still works, so the nesting can unwind.
    constexpr int DEEPEST = 12;
    constexpr qint64 LONGEST = 5 * PATIENCE;
    // Ends the process at once, so that a program that can't be left shows up as a failure and
    // doesn't go on for ever.
    if (clock_.elapsed() > stay_ + LONGEST) qFatal("It doesn't come to its end");
    // Set before anything is done: a solve or dialog begun below may not return for long, and only
    // this timer brings the next turn inside its event loop.
    QTimer::singleShot(chance_.bounded(60), this, &RestlessTest::act); // this time may take long
    const KEPT deeper(depth_, depth_ + 1);
    if (QWidget* menu = QApplication::activePopupWidget())
      useMenu(menu);
    else if (auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget()))
      useDialog(dialog);
    else if (leaves())
      leave();
    else if (depth_ < DEEPEST)
      useWindows();
  }

protected:
  bool eventFilter(QObject*, QEvent*) override { return false; } // he answers himself

private Q_SLOTS:
  void livesOn() {
    constexpr int SHORT = 10;
    // An unset or unreadable variable gives 0. The stay is then 10 seconds, and the seed below is
    // 0, which is the same user each time.
    const int seconds = qEnvironmentVariableIntValue("TALMO_SECONDS");
    stay_ = 1000 * (seconds > 0 ? seconds : SHORT);
    chance_.seed(qEnvironmentVariableIntValue("TALMO_SEED"));
    write("one.tmt", MODELS[0]);
    start({"one.tmt"});
    // Started after the program is up, so that the start doesn't shorten the stay, and before the
    // first act(), which reads it.
    clock_.start();
    // The first turn waits for the event loop that exec() starts.
    QTimer::singleShot(0, this, &RestlessTest::act);
    QCOMPARE(QApplication::exec(), 0);
  }
};

GUI_TEST(RestlessTest)
#include "restless_test.moc"
