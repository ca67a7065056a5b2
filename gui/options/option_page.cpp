/*
 * Builds the controls of one page from the rows that carry its name, and moves option values into
 * and out of them. The constructor groups rows into boxes, and makeControl records each control
 * with its option in controls_, the list that all later work goes through. show fills the
 * controls, read collects them again, and differs and invalidEntry tell the sheet what to enable
 * and what to refuse. A change by the user greys dependent controls and then emits changed;
 * filling_ holds both back while show is at work.
 */
#include "gui/options/option_page.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QRadioButton>
#include <QVBoxLayout>

#include <algorithm>
#include <cstring>

#include "engine/session/option_table.h"
#include "gui/options/option_field.h"

namespace {

constexpr int MANY = 8; // check boxes of a box that stand below each other

// The engine's help, and what a script would write.
QString tipOf(int option) {
  const OPTION& row = OPTIONTABLE[option];
  // For limits 0 and 1 and an initial value of 0.5 the second line ends in "0 to 1, default 0.5".
  // A hurdle has no range to show, and its default is the word None.
  auto number = [&](double value) { return QString::number(value, 'g', 6); };
  QString range = row.kind == OPTION_HURDLE ? "any number"
                  : row.upper == NO_LIMIT   ? number(row.lower) + " or more"
                                            : number(row.lower) + " to " + number(row.upper);
  const QString initial = row.kind == OPTION_HURDLE ? "None" : number(row.initial);
  return QString("%1\nSET %2, %3, default %4").arg(row.help, row.name, range, initial);
}

} // namespace

OptionPage::OptionPage(const char* page) : name(page) {
  // Must come before any box is made: withOwnKey gives a letter to whoever asks first, and the
  // buttons of the sheet take precedence.
  for (const char* button : {"&Help", "&Cancel", "&Default", "&Save", "&Apply", "&OK"}) // of the sheet
    keys_ << QKeySequence::mnemonic(button);
  std::vector<std::vector<const OptionRow*>> boxes;
  for (const OptionRow& row : OPTIONROWS) {
    if (std::strcmp(row.page, page) != 0) continue;
    // Boxes are found by name, so the rows of a box need not be neighbours. A new box gets its row
    // at once, which is why rows[0] can be read in the next search.
    auto box = std::find_if(boxes.begin(), boxes.end(),
                            [&](const auto& rows) { return std::strcmp(rows[0]->box, row.box) == 0; });
    if (box == boxes.end()) box = boxes.emplace(box);
    box->push_back(&row);
  }
  // A box goes into the shorter of two columns.
  auto* columns = new QHBoxLayout(this);
  QVBoxLayout* sides[2];
  int heights[2] = {};
  for (QVBoxLayout*& side : sides) columns->addLayout(side = new QVBoxLayout, 1);
  for (const auto& rows : boxes) {
    auto* box = new QGroupBox(withOwnKey(rows[0]->box));
    addBox(rows, box);
    // On a tie the left column wins. Boxes of heights 100, 60 and 50 go left, right and right:
    // after two the columns stand at 100 and 60, after three at 100 and 110, so a fourth would go
    // left.
    const int shorter = heights[1] < heights[0];
    sides[shorter]->addWidget(box);
    heights[shorter] += box->sizeHint().height();
  }
  for (QVBoxLayout* side : sides) side->addStretch();
}

// What nothing obeys looks like what can't be changed; but it can, for files that others read.
void OptionPage::paleIfUnused(QWidget& widget, int option) {
  // The mark is part of the engine's help text: rewording it there also changes which captions are
  // pale.
  if (!QString(OPTIONTABLE[option].help).contains("(no effect)")) return;
  QPalette pale = widget.palette();
  pale.setColor(QPalette::WindowText, pale.color(QPalette::Disabled, QPalette::WindowText));
  widget.setPalette(pale);
}

// Keeps the underlined letter of a caption unless another one or a button of the sheet has it, too: such a
// key would only move the focus.
QString OptionPage::withOwnKey(QString caption) {
  // The order of calls decides who keeps a letter. With "&Save" taken by the sheet, a caption
  // "&Size" comes back as "Size"; a caption without a letter has an empty key, which is not
  // stored.
  const QKeySequence key = QKeySequence::mnemonic(caption);
  if (keys_.contains(key)) return caption.remove('&');
  if (!key.isEmpty()) keys_ << key;
  return caption;
}

void OptionPage::addBox(const std::vector<const OptionRow*>& rows, QWidget* parent) {
  const bool boxesOnly =
      std::all_of(rows.begin(), rows.end(), [](const OptionRow* row) { return row->control == CHECKBOX; });
  if (boxesOnly && rows.size() > MANY) { // in two columns
    auto* grid = new QGridLayout(parent);
    // Rounded up, so that the left column takes the odd one. Nine boxes give half = 5: numbers 0
    // to 4 fill the left column, 5 to 8 the right, with 5 in its first row.
    const int half = int(rows.size() + 1) / 2;
    for (int i = 0; i < int(rows.size()); ++i) grid->addWidget(makeControl(*rows[i]), i % half, i / half);
    return;
  }
  auto* form = new QFormLayout(parent);
  form->setFieldGrowthPolicy(QFormLayout::FieldsStayAtSizeHint);
  for (const OptionRow* row : rows) {
    QWidget* control = makeControl(*row);
    // A check box carries its own caption, and a row without a label needs none: both take the
    // full width, and their label in controls_ stays null.
    if (row->control == CHECKBOX || *row->label == '\0') {
      form->addRow(control);
      continue;
    }
    auto* label = new QLabel(withOwnKey(row->label));
    label->setBuddy(control);
    label->setToolTip(control->toolTip());
    // controls_.back() is the entry that makeControl has just added for this row; no other control
    // may be made in between.
    paleIfUnused(*label, controls_.back().option);
    form->addRow(label, control);
    controls_.back().label = label;
  }
}

QWidget* OptionPage::makeControl(const OptionRow& row) {
  const int option = OptionValues::find(row.option);
  auto note = [this] {
    // Setting a control from show sends the same signals as a click. Without this check
    // enableControls would read a page that is only half filled.
    if (filling_) return;
    enableControls();
    Q_EMIT changed();
  };
  QWidget* widget = nullptr;
  switch (row.control) {
  case CHECKBOX: {
    auto* box = new QCheckBox(withOwnKey(row.label));
    connect(box, &QCheckBox::toggled, this, note);
    widget = box;
    break;
  }
  case DROPLIST: {
    auto* list = new QComboBox;
    for (const OptionWord& word : wordsOf(row)) list->addItem(word.word, word.value);
    connect(list, &QComboBox::currentIndexChanged, this, note);
    widget = list;
    break;
  }
  case RADIO: {
    widget = new QWidget;
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins(0, 0, 0, 0);
    auto* group = new QButtonGroup(widget);
    for (const OptionWord& word : wordsOf(row)) {
      auto* button = new QRadioButton(word.word);
      // The value of a word serves as the button's id, cut to a whole number. It can't be -1,
      // which Qt uses for "no button checked".
      group->addButton(button, int(word.value));
      layout->addWidget(button);
    }
    connect(group, &QButtonGroup::idToggled, this, note);
    break;
  }
  default: {
    auto* entry = new OptionEntry(row);
    connect(entry, &QAbstractSpinBox::editingFinished, this, note);
    widget = entry;
  }
  }
  widget->setObjectName(row.option);
  widget->setToolTip(tipOf(option));
  paleIfUnused(*widget, option);
  controls_.push_back({row, option, widget, nullptr});
  return widget;
}

void OptionPage::enableControls() {
  // Starts from the defaults and reads this page alone, so the option that a row needs must have
  // its control on the same page. A row with least = 2 is enabled from the value 2 upwards.
  OptionValues values;
  read(values);
  for (const Control& control : controls_) {
    if (*control.row.needs == '\0') continue;
    const bool enabled = values.get(OptionValues::find(control.row.needs)) >= control.row.least;
    control.widget->setEnabled(enabled);
    if (control.label) control.label->setEnabled(enabled);
  }
}

void OptionPage::show(const OptionValues& values) {
  filling_ = true;
  for (const Control& control : controls_) {
    const double value = values.get(control.option);
    if (auto* box = qobject_cast<QCheckBox*>(control.widget))
      box->setChecked(value != 0);
    else if (auto* list = qobject_cast<QComboBox*>(control.widget))
      list->setCurrentIndex(list->findData(value)); // none: the value stays as it is
    else if (auto* entry = qobject_cast<OptionEntry*>(control.widget))
      entry->setValue(value, OPTIONTABLE[control.option].kind == OPTION_HURDLE && !values.hurdle);
    else if (auto* group = control.widget->findChild<QButtonGroup*>())
      if (QAbstractButton* button = group->button(int(value))) button->setChecked(true);
  }
  // Called here because the signals were held back, and before filling_ is cleared.
  enableControls();
  filling_ = false;
}

// Overwrites only what the controls can tell. Bad text, a list without a choice or a radio group
// without a checked button leave the caller's value, so values must be filled beforehand.
void OptionPage::read(OptionValues& values) const {
  for (const Control& control : controls_) {
    const OPTION& option = OPTIONTABLE[control.option];
    if (auto* box = qobject_cast<QCheckBox*>(control.widget)) {
      values.set(control.option, box->isChecked());
    } else if (auto* list = qobject_cast<QComboBox*>(control.widget)) {
      if (list->currentIndex() >= 0) values.set(control.option, list->currentData().toDouble());
    } else if (auto* entry = qobject_cast<OptionEntry*>(control.widget)) {
      bool isNone, isBad;
      double value = entry->value(isNone, isBad);
      if (isBad) continue;
      if (option.kind == OPTION_HURDLE) {
        // None clears the flag and leaves the number alone. A number is taken without limits, as a
        // hurdle may be any.
        values.hurdle = !isNone;
        if (!isNone) values.set(control.option, value);
        continue;
      }
      // The table's limits hold for what is saved: the file would be refused at the next start.
      const bool memory = std::strcmp(option.name, "MXMEMB") == 0;
      // With limits 1 and 100 a typed 0 becomes 1 and 500 becomes 100. MXMEMB goes back to its
      // initial value instead when it is too small. NO_LIMIT is a mark, not a bound, and must not
      // reach std::min.
      if (value < option.lower) value = memory ? option.initial : option.lower;
      if (option.upper != NO_LIMIT) value = std::min(value, option.upper);
      values.set(control.option, value);
    } else if (auto* group = control.widget->findChild<QButtonGroup*>()) {
      if (group->checkedId() != -1) values.set(control.option, group->checkedId());
    }
  }
}

bool OptionPage::differs(const OptionValues& values) const {
  // The copy makes options of other pages compare as equal, since read leaves them alone.
  OptionValues shown = values;
  read(shown);
  // read skips a bad entry, which would then look unchanged. Counting it as a difference keeps the
  // buttons enabled, so that pressing one can point to the field.
  if (invalidEntry()) return true;
  return shown.hurdle != values.hurdle ||
         std::any_of(controls_.begin(), controls_.end(), [&](const Control& control) {
           return OptionValues::differ(control.option, shown.get(control.option), values.get(control.option));
         });
}

OptionEntry* OptionPage::invalidEntry() const {
  OptionEntry* first = nullptr;
  int place = 0;
  for (const Control& control : controls_) {
    auto* entry = qobject_cast<OptionEntry*>(control.widget);
    // The lowest check wins, and among equals the earlier control. If fields with checks 3, 1 and
    // 1 are all invalid, the first is taken, the second replaces it, and the third is passed over.
    if (!entry || entry->isValid() || (first && control.row.check >= place)) continue;
    first = entry;
    place = control.row.check;
  }
  return first;
}
