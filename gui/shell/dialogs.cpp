/*
 * Runs small modal dialogs whose fields live on the stack, and acts on the answers only after OK.
 * The database dialog asks the engine through the session before it opens and again when it is
 * confirmed; the tiling one passes its choice to the document area of the main window.
 */
#include "gui/shell/dialogs.h"

#include <QFormLayout>
#include <QGroupBox>
#include <QLineEdit>
#include <QRadioButton>

#include "engine/commands/command_loop.h"
#include "engine/commands/startup.h"
#include "gui/basics/form_dialog.h"
#include "gui/dialogs/prompts.h"
#include "gui/session/session.h"
#include "gui/shell/document_area.h"
#include "gui/shell/main_window.h"

namespace {
enum { GET = 0, SET = 1 }; // modes of DBUSER
}

void askDatabaseUser() {
  constexpr int LONGEST = 127;
  std::string user, password;
  // Both directions share the two strings: GET fills them for the fields, SET hands them back. If
  // the session doesn't take the request, the user sees ERROR_BUSY, and after a failed GET no
  // dialog opens.
  auto exchange = [&](int mode) {
    bool done = session().ask([&](ENGINESTATE& state) { DBUSER(state, mode, user, password); });
    if (!done) mainWindow().showError(ERROR_BUSY);
    return done;
  };
  if (!exchange(GET)) return;

  FormDialog dialog("Database User Info");
  // Declared after the dialog, so they are destroyed before it and leave it; otherwise it would
  // delete them as its children.
  QLineEdit name(QString::fromStdString(user)), secret(QString::fromStdString(password));
  for (QLineEdit* field : {&name, &secret}) field->setMaxLength(LONGEST);
  secret.setEchoMode(QLineEdit::Password);
  dialog.form().addRow("&User ID:", &name);
  dialog.form().addRow("&Password:", &secret);
  if (!dialog.ask()) return;
  user = name.text().toStdString();
  password = secret.text().toStdString();
  exchange(SET);
}

void askTile() {
  FormDialog dialog("Tile Windows");
  QGroupBox style("Style");
  QRadioButton horizontal("H&orizontal"), vertical("&Vertical");
  horizontal.setChecked(true);
  QVBoxLayout layout(&style);
  layout.addWidget(&horizontal);
  layout.addWidget(&vertical);
  dialog.form().addRow(&style);
  if (dialog.ask()) mainWindow().area().tile(horizontal.isChecked() ? Qt::Horizontal : Qt::Vertical);
}

void showAbout() {
  askToGoOn("About TALMO", QString("TALMO %1\nOptimisation modelling").arg(TALMOVERSION), "OK");
}
