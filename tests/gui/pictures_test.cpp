// Pictures of menus and dialogs, for somebody to look at: light and dark, and with QT_SCALE_FACTOR=2 at twice
// the size.
#include <QComboBox>
#include <QMenu>
#include <QMenuBar>
#include <QSpinBox>

#include "gui/documents/model_file.h"
#include "tests/gui/gui_test.h"

// Takes pictures of one long session, once for each palette that looksGood_data() supplies. Most
// of it compares nothing: the steps only bring up each menu, window and dialog and hand it to
// picture(). They build on each other, as the inserted comment makes the model unsaved and so
// leads to the question about saving. Modal dialogs are rejected after their picture to leave the
// session as it was.
class PicturesTest : public GuiTest {
  Q_OBJECT

  // As a dark desktop has it.
  static QPalette darkPalette() {
    // Qt derives the other colours from this one; those that matter for contrast are set by hand.
    QPalette palette(QColor(0x2b2d30));
    palette.setColor(QPalette::Base, QColor(0x1b1c1e));
    for (auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
      palette.setColor(role, QColor(0xe6e6e6));
      // Setting a role without a group sets it for all groups, so the grey for disabled text has
      // to come second or it would be overwritten.
      palette.setColor(QPalette::Disabled, role, QColor(0x7c7e80));
    }
    return palette;
  }

  void answerWithPicture(const char* title, const char* name) {
    // The name is captured by value, since the dialog comes up after this function has returned.
    answer(title, [this, name](QDialog& dialog) {
      QTest::qWait(100); // file dialogs fill their lists
      picture(dialog, name);
      dialog.reject();
    });
  }

private Q_SLOTS:
  void looksGood_data() {
    QTest::addColumn<QPalette>("palette");
    QTest::newRow("light") << QPalette();
    QTest::newRow("dark") << darkPalette();
  }

  void looksGood() {
    QFETCH(QPalette, palette);
    // Set before the start, so that the windows are built with these colours from the beginning.
    QApplication::setPalette(palette);
    write("transport.tmt", "MODEL:\nMAX = 20*A + 30*C;\n  A <= 60; C <= 50;\n  A + 2*C <= 120;\nEND\n");
    start({"transport.tmt"});
    mainWindow().resize(1100, 700);
    picture(mainWindow(), "maximised");
    // Opened before the solve, so that the picture shows it with figures.
    pick("Window|Status Window");
    pick("TALMO|Solve");
    window("Solution Report - transport");
    picture(*mainWindow().tools().first(), "status");
    pick("Window|Status Window"); // closes it
    // Out of the maximised state, the model and its report can be seen side by side or
    // overlapping.
    for (Document* document : mainWindow().documents()) document->parentWidget()->showNormal();
    QTest::qWait(50);
    picture(mainWindow(), "window");
    for (QMenu* menu : mainWindow().menuBar()->findChildren<QMenu*>()) {
      if (menu->title().isEmpty()) continue; // of the window's own buttons
      // popup() returns at once, whereas exec() would wait for somebody to choose.
      menu->popup({0, 0});
      picture(*menu, "menu-" + menu->title().remove('&'));
      menu->close();
    }

    mainWindow().bringToFront(window("Talmo Model (Text Only) - transport"));
    model()->editor().insertPlainText("! A new comment;\n");
    // The cursor starts at the top, moves to the second word and then extends to the line's end.
    // The font chosen next applies to this selection.
    QTextCursor word(model()->editor().document());
    word.movePosition(QTextCursor::NextWord);
    word.movePosition(QTextCursor::EndOfLine, QTextCursor::KeepAnchor);
    model()->editor().setTextCursor(word);
    answer("Select Font", [&](QDialog& dialog) {
      dialog.findChild<QSpinBox*>()->setValue(24);
      dialog.findChildren<QComboBox*>().last()->setCurrentText("Red");
      picture(dialog, "select-font");
      dialog.accept();
    });
    pick("Edit|Select Font");
    pick("Edit|Paste Function|Mathematical|@ABS( X)");
    picture(mainWindow(), "fonts");
    answerWithPicture("TALMO", "save-question");
    // The comment inserted above makes this ask. As the question is rejected, the model stays
    // open, and many of the dialogs below need it.
    pick("File|Close");
    const struct {
      const char *title, *command;
    } dialogs[] = {{"Open", "File|Open"},
                   {"File Save As ...", "File|Save As"},
                   {"Import", "File|Import"},
                   {"Log Output", "File|Log Output"},
                   {"Database User Info", "File|Database User Info"},
                   {"Print", "File|Print"},
                   {"Print Preview: Talmo Model (Text Only) - transport", "File|Print Preview"},
                   {"Go To Line", "Edit|Go To Line"},
                   {"Solution Report or Chart", "TALMO|Solution"},
                   {"View Formulation", "TALMO|Look"},
                   {"Generate Scenario", "TALMO|Generate|Scenario"},
                   {"Tile Windows", "Window|Tile"},
                   {"About TALMO", "Help|About"}};
    // The dialog's title is also the name of its picture.
    for (const auto& dialog : dialogs) {
      answerWithPicture(dialog.title, dialog.title);
      pick(dialog.command);
    }
    // These two aren't modal, so the pick returns while they are open. They are found among the
    // tools and have to be closed here.
    for (const char* command : {"Edit|Find", "Edit|Replace"}) {
      pick(command);
      for (QDialog* tool : mainWindow().tools()) {
        press(*tool, "Find Next");
        picture(*tool, tool->windowTitle());
        tool->close();
      }
    }
    answerWithPicture("TALMO Error Message", "error");
    openFile("/home/somebody/models/transport/missing.tmt");
    // Waits until the error has been answered, so that no dialog reaches into the next palette's
    // run.
    QTRY_VERIFY(!QApplication::activeModalWidget());
  }
};

GUI_TEST(PicturesTest)
#include "pictures_test.moc"
