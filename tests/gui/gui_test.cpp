/*
 * Runs the whole program inside a Qt test and plays the user. `runGuiTest` prepares the
 * environment, builds the application and hands the test object to Qt, which calls `init` and
 * `cleanup` around each test function. Answers to dialogs are queued beforehand in `answers_`; the
 * event filter takes one when a modal dialog with its title appears, and `cleanup` reports what is
 * left over or came unasked. Helpers that can't go on throw through `fail`, which ends the whole
 * run.
 */
#include "tests/gui/gui_test.h"

#include <QAbstractButton>
#include <QDir>
#include <QGroupBox>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>

#include <stdexcept>

#include "gui/start_up.h"

namespace {

// `qFail` only records the failure and returns. The throw is what leaves the helper and the test
// function that called it, up to the catch in `runGuiTest`, so the test functions after it don't
// run.
[[noreturn]] void fail(const QString& message) {
  QTest::qFail(qPrintable(message), __FILE__, __LINE__);
  throw std::runtime_error(message.toStdString());
}

// Makes "Go To Line" of "&Go To Line...", so that tests needn't know shortcuts or dots.
QString plain(QString text) {
  return text.remove('&').remove("...");
}

} // namespace

int runGuiTest(int count, char** arguments, const std::function<QObject*()>& make) {
  // Qt chooses its platform while `QApplication` is constructed, so this must come first. With
  // TALMO_SCREEN set, the windows appear on the real screen.
  if (!qEnvironmentVariableIsSet("TALMO_SCREEN")) qputenv("QT_QPA_PLATFORM", "offscreen");
  QTemporaryDir settings;
  // Keeps the user's own settings out of the tests, and the tests out of them.
  qputenv("XDG_CONFIG_HOME", settings.path().toUtf8());
  QApplication application(count, arguments);
  application.setApplicationName("talmo15");
  application.setOrganizationName("talmo");
  // The tests open and close the program's windows in turn within one application, which must
  // outlast them.
  application.setQuitOnLastWindowClosed(false);
  std::unique_ptr<QObject> test(make());
  try {
    return QTest::qExec(test.get(), count, arguments);
  } catch (const std::exception&) { // of `fail`, which has told why
    std::_Exit(1);                  // the engine may be at work
  }
}

void GuiTest::init() {
  folder_ = std::make_unique<QTemporaryDir>();
  QDir::setCurrent(folder_->path());
  qApp->installEventFilter(this);
}

void GuiTest::cleanup() {
  // The filter is still installed here, so a dialog that comes up while the program ends is
  // answered or reported too.
  if (started_) endProgram();
  started_ = false;
  qApp->removeEventFilter(this);
  // `exchange` empties the list, so that nothing leaks into the next test. `qFail` instead of
  // `fail` lets the rest of the cleanup run.
  for (const QString& title : std::exchange(unanswered_, {}))
    QTest::qFail(qPrintable("Nobody answered: " + title), __FILE__, __LINE__);
  for (const Answer& left : std::exchange(answers_, {}))
    QTest::qFail(qPrintable("This dialog never came: " + left.title), __FILE__, __LINE__);
  // Steps out of the folder before `reset` deletes it.
  QDir::setCurrent("/");
  folder_.reset();
}

void GuiTest::start(const QStringList& arguments) {
  started_ = true;
  if (!startProgram(arguments)) fail("The program doesn't start");
  mainWindow().activateWindow(); // without a desktop the greeting has the keys
  // An argument that begins with /T means a script, and then nobody waits for the engine.
  // Otherwise `start` returns only when the session is free and a test can give its commands at
  // once.
  bool script = std::any_of(arguments.begin(), arguments.end(),
                            [](const QString& argument) { return argument.startsWith("/T"); });
  if (!script && !QTest::qWaitFor([] { return session().isFree(); }, PATIENCE))
    fail("The engine doesn't begin to wait");
}

void GuiTest::write(const QString& name, const QByteArray& text) {
  QFile file(name);
  if (!file.open(QFile::WriteOnly) || file.write(text) != text.size()) fail("Can't write " + name);
}

QByteArray GuiTest::read(const QString& name) {
  QFile file(name);
  if (!file.open(QFile::ReadOnly)) fail("Can't read " + name);
  return file.readAll();
}

// Walks down one menu for each name. For "TALMO|Solve" the first round finds TALMO in the menu bar
// and moves into its menu, the second finds Solve there. Names are compared without "&" and dots,
// so the path is written without them; each but the last must have a submenu.
QAction* GuiTest::find(const QString& path) {
  QWidget* place = mainWindow().menuBar();
  QAction* found = nullptr;
  for (const QString& name : path.split('|')) {
    // Nobody really opens the menu, so whatever is brought up to date on opening needs this
    // signal. The menu bar is no `QMenu` and is passed over.
    if (auto* menu = qobject_cast<QMenu*>(place)) Q_EMIT menu->aboutToShow();
    found = nullptr;
    for (QAction* action : place->actions())
      if (plain(action->text()) == name) found = action;
    if (!found) fail("No such command: " + path);
    place = found->menu();
  }
  return found;
}

bool GuiTest::canPick(const QString& menu) {
  return find(menu)->isEnabled();
}

void GuiTest::pick(const QString& menu) {
  QAction* action = find(menu);
  // Triggering a disabled action does nothing, and the test would go on as if the command had run.
  if (!action->isEnabled()) fail("This command is greyed: " + menu);
  action->trigger();
}

// Call this before the step that opens the dialog: a modal dialog usually holds up its caller
// until it closes.
void GuiTest::answer(const QString& title, std::function<void(QDialog&)> what) {
  answers_.push_back({title, std::move(what)});
}

void GuiTest::press(QDialog& dialog, const QString& name) {
  for (auto* button : dialog.findChildren<QAbstractButton*>())
    if (plain(button->text()) == plain(name)) return button->click();
  fail("No such button: " + name);
}

// With "&Save" and "&Solve" in one dialog, Alt+S goes into `once` at the first and into `twice` at
// the second. A label counts only with a buddy, since otherwise its key leads nowhere.
QStringList GuiTest::doubledKeys(const QDialog& dialog) {
  QStringList once, twice;
  for (const auto* widget : dialog.findChildren<QWidget*>()) {
    QString text;
    if (const auto* button = qobject_cast<const QAbstractButton*>(widget)) text = button->text();
    if (const auto* label = qobject_cast<const QLabel*>(widget); label && label->buddy())
      text = label->text();
    if (const auto* box = qobject_cast<const QGroupBox*>(widget)) text = box->title();
    const QString key = QKeySequence::mnemonic(text).toString();
    // Hidden widgets may share a key with visible ones.
    if (key.isEmpty() || !widget->isVisible()) continue;
    (once.contains(key) ? twice : once) << key;
  }
  return twice;
}

// Sees the events of all objects, because it sits on the application. It returns false throughout,
// so the dialog still gets its own show event.
bool GuiTest::eventFilter(QObject* object, QEvent* event) {
  auto* dialog = event->type() == QEvent::Show ? qobject_cast<QDialog*>(object) : nullptr;
  if (!dialog || !dialog->isModal()) return false;
  auto given = std::find_if(answers_.begin(), answers_.end(),
                            [&](const Answer& answer) { return answer.title == dialog->windowTitle(); });
  // An unexpected dialog is cancelled, or it would wait for a user forever.
  std::function<void(QDialog&)> what = [](QDialog& box) { box.reject(); };
  if (given == answers_.end()) {
    unanswered_ << dialog->windowTitle() + '\n' + textOf(*dialog);
  } else {
    what = std::move(given->what);
    answers_.erase(given);
  }
  // The dialog is only about to be shown here. The timer lets that finish and acts from the event
  // loop; with the dialog as its context, it is dropped if the dialog dies first.
  QTimer::singleShot(0, dialog, [dialog, what] {
    QCOMPARE(doubledKeys(*dialog), QStringList());
    what(*dialog);
    if (QTest::currentTestFailed()) dialog->reject(); // a check in the answer has failed before its end
  });
  return false;
}

Document* GuiTest::window(const QString& title) {
  Document* found = nullptr;
  // Events are handled during the wait, so the window can appear meanwhile.
  bool came = QTest::qWaitFor(
      [&] {
        for (Document* document : mainWindow().documents())
          if (document->windowTitle() == title) found = document;
        return found != nullptr;
      },
      PATIENCE);
  if (!came) fail("No window: " + title);
  return found;
}

TextDocument* GuiTest::model() {
  TextDocument* document = topModel();
  if (!document) fail("No model is in front");
  return document;
}

void GuiTest::type(const QString& text) {
  model()->editor().setPlainText(text);
}

QString GuiTest::text(Document* document) {
  return qobject_cast<TextDocument*>(document)->editor().toPlainText();
}

QString GuiTest::textOf(QDialog& dialog) {
  QString all;
  for (auto* label : dialog.findChildren<QLabel*>()) all += label->text() + '\n';
  return all;
}

void GuiTest::picture(QWidget& widget, const QString& name) {
  QDir().mkpath(PICTURES);
  QString theme = widget.palette().window().color().lightness() < 128 ? "-dark" : "";
  QString scale = widget.devicePixelRatioF() > 1 ? "@2x" : "";
  widget.grab().save(QString(PICTURES) + '/' + name.toLower().replace(' ', '-') + theme + scale + ".png");
}
