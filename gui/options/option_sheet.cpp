/*
 * Runs the options dialog: pages on a stack, a list to choose among them, and buttons that act on
 * all pages together. The sheet keeps two sets of values to compare the controls with: applied_,
 * which is in force in the engine, and saved_, which was last written. Values go from the pages
 * into a copy, from there into the engine through session().ask, and only then into applied_.
 * Saving and OK both go through apply first, so neither works with unchecked entries.
 */
#include "gui/options/option_sheet.h"

#include <QDialogButtonBox>
#include <QListWidget>
#include <QMessageBox>
#include <QPushButton>
#include <QStackedWidget>
#include <QVBoxLayout>

#include <cstring>

#include "engine/core/option_state.h"
#include "engine/messages/errmsh.h"
#include "gui/basics/desk.h"
#include "gui/basics/fitting_area.h"
#include "gui/basics/help.h"
#include "gui/options/option_field.h"
#include "gui/session/session.h"

namespace {

constexpr const char* RESTART = "You must restart Talmo to have\nthe new memory limit take effect.";

int lastPage = 0; // that was open

} // namespace

OptionSheet::OptionSheet() : QDialog(&desk()), list_(new QListWidget), stack_(new QStackedWidget) {
  setWindowTitle("Talmo Options");
  setWindowModality(Qt::WindowModal);
  applied_ = OptionValues(session().options());
  saved_ = OptionValues(session().savedOptions());

  const char* page = "";
  for (const OptionRow& row : OPTIONROWS) {
    // Compares with the row before, so the rows of a page must stand together in OPTIONROWS.
    // Otherwise the page would be made twice, as OptionPage itself gathers all rows of its name.
    if (std::strcmp(row.page, page) == 0) continue;
    page = row.page;
    pages_.push_back(new OptionPage(page));
    pages_.back()->show(applied_);
    connect(pages_.back(), &OptionPage::changed, this, &OptionSheet::updateButtons);
    stack_->addWidget(pages_.back());
    list_->addItem(page);
  }
  list_->setFixedWidth(list_->sizeHintForColumn(0) + 24);
  connect(list_, &QListWidget::currentRowChanged, stack_, &QStackedWidget::setCurrentIndex);
  connect(list_, &QListWidget::currentRowChanged, this, [](int row) { lastPage = row; });
  // Set after the connections, so that the stack turns to the same page as the list.
  list_->setCurrentRow(lastPage);

  auto* middle = new QHBoxLayout;
  middle->addWidget(list_);
  middle->addWidget(new FittingArea(stack_), 1);
  auto* buttons = new QHBoxLayout;
  buttons->addStretch();
  auto button = [&](const char* text, auto action) {
    auto* made = new QPushButton(text);
    // In a dialog Qt would let the focused button take the Enter key; this way Enter stays with
    // OK.
    made->setAutoDefault(false);
    connect(made, &QPushButton::clicked, this, action);
    buttons->addWidget(made);
    return made;
  };
  pressWithF1(button("&Help", [this] { showHelp(pages_[stack_->currentIndex()]->name); }));
  button("&Cancel", &QDialog::reject);
  default_ = button("&Default", &OptionSheet::showDefaults);
  save_ = button("&Save", &OptionSheet::save);
  apply_ = button("&Apply", &OptionSheet::apply);
  button("&OK", &OptionSheet::finish)->setDefault(true);
  auto* layout = new QVBoxLayout(this);
  layout->addLayout(middle, 1);
  layout->addLayout(buttons);
  // Not earlier: updateButtons uses the three button pointers, which are set just above.
  updateButtons();
  fitToScreen(*this);
}

void OptionSheet::updateButtons() {
  auto differs = [&](const OptionValues& values) {
    return std::any_of(pages_.begin(), pages_.end(), [&](OptionPage* page) { return page->differs(values); });
  };
  apply_->setEnabled(differs(applied_));
  save_->setEnabled(differs(saved_));
  // Empty braces make an OptionValues with the engine's defaults and no hurdle.
  default_->setEnabled(differs({}));
}

// All pages are checked before anything changes.
bool OptionSheet::apply() {
  // Starting from applied_ keeps options that have no control. If a later page is refused, the
  // copy is dropped and the engine has seen nothing.
  OptionValues values = applied_;
  for (std::size_t i = 0; i < pages_.size(); ++i) {
    if (OptionEntry* entry = pages_[i]->invalidEntry()) {
      // The page has to be in front before its field can take the focus.
      list_->setCurrentRow(int(i));
      entry->selectAll();
      entry->setFocus();
      QMessageBox::warning(this, "TALMO", "The selected field contains an invalid value.");
      return false;
    }
    pages_[i]->read(values);
  }
  // When the engine is busy, applied_ stays as it was and the controls keep what was typed, so the
  // user can try again.
  if (!session().ask([&](ENGINESTATE& state) { values.store(state); })) {
    desk().showError(ERROR_BUSY);
    return false;
  }
  applied_ = values;
  for (OptionPage* page : pages_) page->show(values); // "None" may have become the least value
  desk().showBars();
  updateButtons();
  return true;
}

bool OptionSheet::save() {
  if (!apply()) return false;
  bool written = false;
  // A second request, which may be refused although apply got through. The values are then in
  // force but not saved, and saved_ must not change.
  const bool done = session().ask([&](ENGINESTATE& state) {
    written = session().saveOptions();
    if (!written) ERRMSH(state, MSG_OPTIONSNOTSAVED);
  });
  if (!done) desk().showError(ERROR_BUSY);
  if (written) saved_ = applied_;
  updateButtons();
  return written;
}

// In the controls only: nothing is applied.
void OptionSheet::showDefaults() {
  for (OptionPage* page : pages_) page->show({});
  updateButtons();
}

void OptionSheet::finish() {
  if (!apply()) return;
  const int memory = OptionValues::find("MXMEMB");
  const double inUse = session().memoryLimit();
  // If 64 was applied and 32 is saved, the user is asked. No closes the sheet with 64 applied but
  // unsaved; Cancel keeps it open, though the values are applied already. If 64 is saved and 32 in
  // use, a reminder is enough.
  if (applied_.get(memory) != saved_.get(memory)) {
    const auto answer =
        QMessageBox::question(this, "TALMO",
                              "You will need to save your\noptions and restart Talmo to\nhave the new "
                              "memory limit take\neffect.\n\nSave your options now?",
                              QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel);
    if (answer == QMessageBox::Cancel) return;
    if (answer == QMessageBox::Yes) {
      if (!save()) return;
      QMessageBox::information(this, "TALMO", RESTART);
    }
  } else if (saved_.get(memory) != inUse) {
    QMessageBox::information(this, "TALMO", RESTART);
  }
  accept();
}

void askOptions() {
  // Checked before the sheet is built; apply and save still handle a refusal by themselves.
  if (!session().isFree()) return desk().showError(ERROR_BUSY);
  OptionSheet().exec();
}
