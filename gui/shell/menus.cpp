/*
 * Turns the COMMANDS table into one action per row and puts these same actions into menus and
 * toolbar, so that a change of state shows in both. The window has to store the result of
 * makeActions before makeMenus and makeToolBar run, as they fetch the actions from it. A triggered
 * action goes to MainWindow::perform. The lists of recent files and of windows are filled anew
 * whenever their menu is about to open.
 */
#include "gui/shell/menus.h"

#include <QFileInfo>
#include <QMenuBar>
#include <QToolBar>

#include "gui/basics/icons.h"
#include "gui/basics/settings.h"
#include "gui/documents/model_file.h"
#include "gui/documents/text_document.h"
#include "gui/shell/function_menu.h"
#include "gui/shell/main_window.h"

namespace {

// "Save As (Ctrl+Shift+S)"
QString toolTip(const CommandRow& row) {
  QString name = QString(row.text).remove('&').remove("...");
  QString keys = row.keys.sequence().toString(QKeySequence::NativeText);
  return keys.isEmpty() ? name : name + " (" + keys + ')';
}

// "&1 models/transport.tmt"
QString entry(qsizetype number, const QString& name, const QMenu& menu) {
  constexpr int CHARACTERS = 60;
  QFontMetrics metrics = menu.fontMetrics();
  QString shown = metrics.elidedText(name, Qt::ElideMiddle, metrics.averageCharWidth() * CHARACTERS);
  // Only 1 to 9 become keys, as 10 would claim the 1 again. Ampersands in the name are doubled
  // after it is shortened, or Qt would take them for key marks.
  return (number < 10 ? "&" : "") + QString::number(number) + ' ' + shown.replace('&', "&&");
}

void addNewFiles(QMenu* file) {
  QMenu* others = file->addMenu("Ne&w Other");
  for (int kind : {WINDOW_MODEL, WINDOW_TEXTMODEL, WINDOW_PERSAMODEL, WINDOW_DATA, WINDOW_SCRIPT})
    others->addAction(windowKind(kind).title, [kind] { newDocument(kind); });
}

void addRecentFiles(QMenu* file) {
  QMenu* recent = file->addMenu("&Recent Files");
  // Decided when the parent opens: a disabled submenu can't be opened, so it could never enable
  // itself.
  QObject::connect(file, &QMenu::aboutToShow, [recent] { recent->setEnabled(!recentFiles().isEmpty()); });
  QObject::connect(recent, &QMenu::aboutToShow, [recent] {
    recent->clear();
    for (const QString& path : recentFiles())
      recent->addAction(entry(recent->actions().size() + 1, path, *recent), [path] {
        // A path that can't be opened leaves the list, and the menu lacks it the next time.
        if (!openFile(path)) forgetRecentFile(path);
      });
  });
}

// An empty menu is disabled too, since any_of finds nothing in it.
void greyIfUseless(QMenu& menu) {
  const QList<QAction*> entries = menu.actions();
  menu.setEnabled(
      std::any_of(entries.begin(), entries.end(), [](QAction* each) { return each->isEnabled(); }));
}

// Those of the same name with the folder of their file, or the time when they were opened.
QStringList namesOf(const QList<Document*>& documents) {
  QStringList names, all;
  for (const Document* document : documents) names << document->windowTitle();
  // Titles are counted in the unmarked list, so A, A, B becomes A (mark), A (mark), B: the first
  // of a pair gets its mark as well.
  for (qsizetype i = 0; i < names.size(); ++i) {
    const Document& document = *documents[i];
    const QString mark = document.path.isEmpty() ? document.opened.toString("HH:mm:ss")
                                                 : QFileInfo(document.path).absolutePath();
    all << (names.count(names[i]) == 1 ? names[i] : names[i] + " (" + mark + ')');
  }
  return all;
}

void addWindows(QMenu* menu, MainWindow& window) {
  menu->addSeparator();
  // The lambda keeps its own entries from one opening to the next, so that it deletes just these
  // and leaves the commands above them alone.
  QObject::connect(menu, &QMenu::aboutToShow, [menu, &window, entries = QList<QAction*>()]() mutable {
    qDeleteAll(entries);
    entries.clear();
    const QList<Document*> documents = window.documents();
    const QStringList names = namesOf(documents);
    for (Document* document : documents) {
      // The size before the entry is added serves as index and, plus one, as number: the first
      // gets names[0] and 1.
      QAction* action = menu->addAction(entry(entries.size() + 1, names[entries.size()], *menu));
      action->setCheckable(true);
      action->setChecked(document == window.top());
      // With the document as context the connection ends when it is deleted, so an entry can't
      // reach a dead one.
      QObject::connect(action, &QAction::triggered, document,
                       [&window, document] { window.bringToFront(document); });
      entries << action;
    }
  });
}

} // namespace

QMap<Command, QAction*> makeActions(MainWindow& window) {
  QMap<Command, QAction*> actions;
  for (const CommandRow& row : COMMANDS) {
    auto* action = new QAction(row.text, &window);
    action->setShortcut(row.keys.sequence());
    action->setStatusTip(row.tip);
    action->setToolTip(toolTip(row));
    action->setCheckable(row.checkable);
    // Held keys go on undoing, finding or changing windows, but solve, open and close once.
    action->setAutoRepeat(QString(row.menu) == "Edit" || row.command == Command::SendToBack);
    // The row is captured by reference, so COMMANDS must outlive the actions.
    QObject::connect(action, &QAction::triggered, &window, [&window, &row] { window.perform(row.command); });
    actions[row.command] = action;
  }
  return actions;
}

void makeMenus(MainWindow& window) {
  QMap<QString, QMenu*> menus;
  // Finds the menu at a path or makes what is lacking: "A|B" is kept under the keys "|A" and
  // "|A|B", so that equal names below different parents stay apart.
  auto menu = [&](const QString& path) {
    QMenu* parent = nullptr;
    QString whole;
    for (const QString& name : path.split('|')) {
      whole += '|' + name;
      QMenu*& found = menus[whole];
      if (!found) {
        found = parent ? parent->addMenu(name) : window.menuBar()->addMenu('&' + name);
        QObject::connect(found, &QMenu::aboutToShow, &window, &MainWindow::updateCommands);
        // The parent was connected to updateCommands when it was made, and slots run in the order
        // of connection, so this sees fresh states.
        if (parent) QObject::connect(parent, &QMenu::aboutToShow, found, [found] { greyIfUseless(*found); });
      }
      parent = found;
    }
    return parent;
  };
  for (const CommandRow& row : COMMANDS) {
    if (!*row.menu) continue;
    QMenu* there = menu(row.menu);
    // In a submenu that is still empty the separator goes into the parent, above the submenu's
    // entry. The parent must be a menu: for one directly in the menu bar the cast would give null.
    if (row.opensGroup && there->isEmpty()) // the menu itself opens it
      qobject_cast<QMenu*>(there->parent())->insertSeparator(there->menuAction());
    else if (row.opensGroup)
      there->addSeparator();
    there->addAction(window.action(row.command));
    if (row.command == Command::New) addNewFiles(there);
    if (row.command == Command::Open) addRecentFiles(there);
    if (row.command == Command::PasteFunction) {
      auto* functions = new QMenu(there);
      fillFunctionMenu(*functions);
      window.action(row.command)->setMenu(functions);
    }
  }
  addWindows(menu("Window"), window);
}

QToolBar* makeToolBar(MainWindow& window) {
  QToolBar* bar = window.addToolBar("TALMO");
  QString menu;
  for (const CommandRow& row : COMMANDS) {
    if (!*row.icon) continue;
    // Rows with icons from menus A, A, B get one separator, before B; the empty start value keeps
    // one from the front.
    if (!menu.isEmpty() && menu != row.menu) bar->addSeparator();
    menu = row.menu;
    window.action(row.command)->setIcon(commandIcon(row.icon));
    bar->addAction(window.action(row.command));
  }
  return bar;
}
