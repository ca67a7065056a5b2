/*
 * Shows the form in which the user says what of a solution to report or chart. The fields start
 * with the values of the caller's request, and showState enables those that matter for the buttons
 * pressed. Accepting reads the fields into a copy, which replaces the request only when the bounds
 * are valid. The numbers of the buttons go into the request as they are, so the order of their
 * names must match the constants they are compared with.
 */
#include "gui/runs/solution_dialog.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QMessageBox>
#include <QRadioButton>
#include <QSpinBox>

#include <limits>

#include "gui/basics/entries.h"
#include "gui/basics/form_dialog.h"
#include "gui/charts/chart_data.h"

namespace {

// Several names can be put together: one that is picked goes to the caret, or takes the place of the
// selection.
class NameList : public QComboBox {
public:
  // With isOne a picked name replaces the whole text, as in any combo box. Otherwise insert puts
  // it together with what stood there before.
  NameList(const QStringList& names, const QString& text, bool isOne) {
    setEditable(true);
    setInsertPolicy(NoInsert);
    // The built-in completer would complete typed text to a single name, which is in the way when
    // several are put together.
    setCompleter(nullptr);
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(24);
    addItems(names);
    model()->sort(0);
    // The first item added to an empty box becomes the current one. This undoes it, so that only
    // the given text shows.
    setCurrentIndex(-1);
    setEditText(text);
    if (isOne) return;
    connect(this, &QComboBox::textActivated, this, &NameList::insert);
    connect(lineEdit(), &QLineEdit::textEdited, this, &NameList::forget);
  }

  // Picking a name overwrites the text before textActivated arrives, so text and caret are kept
  // here. Without a selection start_ and end_ are equal, and nothing gets replaced.
  void showPopup() override {
    before_ = currentText();
    const bool selected = lineEdit()->hasSelectedText();
    start_ = selected ? lineEdit()->selectionStart() : lineEdit()->cursorPosition();
    end_ = selected ? lineEdit()->selectionEnd() : start_;
    QComboBox::showPopup();
  }

private:
  // With "X Y", the caret behind X and Z picked, the left part "X" gets a blank and the name, the
  // rest is trimmed to "Y", and the result is "X Z Y" with the caret behind Z.
  void insert(const QString& name) {
    const QString rest = before_.mid(end_).trimmed();
    QString text = before_.left(start_);
    if (!text.isEmpty() && !text.endsWith(' ')) text += ' ';
    text += name;
    const int caret = int(text.size());
    setEditText(rest.isEmpty() ? text : text + ' ' + rest);
    lineEdit()->setCursorPosition(caret);
    forget();
  }

  // With nothing kept, insert yields just the picked name. Typing calls this as well, since the
  // kept text is then out of date.
  void forget() { // the arrow keys pick names, too, without opening the list
    before_.clear();
    start_ = end_ = 0;
  }

  QString before_;
  int start_ = 0, end_ = 0;
};

// Buttons of which one is pressed; their numbers are those of the names.
class Choice : public QGroupBox {
public:
  // The index of a name is also the number of its button. The grid fills row by row: with four
  // columns, the fifth button, number 4, starts the second row.
  Choice(const QString& title, const QStringList& names, int chosen, int columns) : QGroupBox(title) {
    auto* grid = new QGridLayout(this);
    for (int i = 0; i < names.size(); ++i) {
      auto* button = new QRadioButton(names[i]);
      button->setChecked(i == chosen);
      buttons_.addButton(button, i);
      grid->addWidget(button, i / columns, i % columns);
    }
  }
  // Gives -1 while no button is pressed, as when the number given at the start fits no name.
  int chosen() const { return buttons_.checkedId(); }
  QButtonGroup& buttons() { return buttons_; }
  // Fields that belong to the choice stand below its buttons.
  void add(QLabel* label, QWidget* field) {
    auto* grid = static_cast<QGridLayout*>(layout());
    // Both are read before anything is added, because each added row changes the count.
    const int row = grid->rowCount(), columns = grid->columnCount();
    label->setBuddy(field);
    grid->addWidget(label, row, 0, 1, columns);
    grid->addWidget(field, row + 1, 0, 1, columns);
  }

private:
  QButtonGroup buttons_;
};

class SolutionDialog : public FormDialog {
public:
  SolutionDialog(SolutionRequest& request, const QStringList& names, const QStringList& sets)
      : FormDialog("Solution Report or Chart"), request_(request) {
    names_ = new NameList(names, request.names == "*" ? "" : request.names, false);
    header_ = new QLineEdit(request.header);
    output_ = new Choice("&Type of Output:", {"Text", "Chart"}, request.output, 2);
    nonzero_ = new QCheckBox("&Nonzero Vars and Binding Rows Only");
    nonzero_->setChecked(request.nonzeroOnly);
    form().addRow("Attribute(s) o&r Row Name(s):", names_);
    form().addRow("Header Te&xt:", header_);
    form().addRow(output_, nonzero_);
    form().addRow(makeChart(sets));
    // makeChart must have run by now, as it creates three of these. The choice of values is left
    // out, since no other field depends on it.
    for (Choice* choice : {output_, chart_, axes_, legend_})
      connect(&choice->buttons(), &QButtonGroup::idClicked, this, &SolutionDialog::showState);
    // idClicked comes only from clicks of the user, so the first state has to be set here.
    showState();
  }

  void accept() override {
    // A bound that can't be read returns early with the dialog still open and the request
    // untouched. For a text the chart's settings keep their former values, because the copy starts
    // with them.
    SolutionRequest chosen = request_;
    // Names end up in upper case with single blanks between them: "  x   y " becomes "X Y".
    chosen.names = names_->currentText().simplified().toUpper();
    chosen.header = header_->text();
    chosen.output = output_->chosen();
    chosen.nonzeroOnly = nonzero_->isChecked();
    if (chosen.output == SolutionRequest::CHART) {
      if (!readBound(*lower_, -HUGE_VAL, chosen.lower, "a lower")) return;
      if (!readBound(*upper_, HUGE_VAL, chosen.upper, "an upper")) return;
      chosen.chart = chart_->chosen();
      chosen.values = values_->chosen();
      chosen.bins = bins_->value();
      chosen.axisMode = axes_->chosen();
      chosen.legendMode = legend_->chosen();
      chosen.axisNames = axisNames_->currentText().trimmed();
      chosen.legendNames = legendNames_->currentText().trimmed();
      chosen.threeD = shaded_->isChecked();
    }
    request_ = chosen;
    FormDialog::accept();
  }

private:
  QGroupBox* makeChart(const QStringList& sets) {
    const QStringList labels = {"Default", "None", "Set", "User Specified"};
    QStringList types;
    // Keeps the first letter and lowers the rest: ABC becomes Abc. The buttons follow the order of
    // CHARTKINDS, so a button's number is the index of its kind.
    for (const ChartKind& kind : CHARTKINDS) types += kind.word[0] + QString(kind.word + 1).toLower();
    properties_ = new QGroupBox("Chart Properties:");
    chart_ = new Choice("Chart T&ype:", types, request_.chart, 4);
    bins_ = new QSpinBox;
    // Comes before setValue, as a spin box ends at 99 by default and would cut a larger number
    // down to that.
    bins_->setRange(0, std::numeric_limits<int>::max());
    bins_->setValue(request_.bins);
    bins_->setToolTip("0: Talmo decides");
    chart_->add(new QLabel("H&isto Bins:"), bins_);
    values_ = new Choice("&Values:", {"Primal", "Dual"}, request_.values, 2);
    auto* bounds = new QGroupBox("&Bounds:");
    auto* ends = new QFormLayout(bounds);
    lower_ = new QLineEdit(boundText(request_.lower));
    upper_ = new QLineEdit(boundText(request_.upper));
    ends->addRow("Lower:", lower_);
    ends->addRow("Upper:", upper_);
    axes_ = new Choice("&Axis Labels:", labels, request_.axisMode, 2);
    axisNames_ = new NameList(sets, request_.axisNames, false);
    axes_->add(new QLabel("Set(s) or User Name(s):"), axisNames_);
    legend_ = new Choice("&Legend:", labels, request_.legendMode, 2);
    legendNames_ = new NameList(sets, request_.legendNames, true);
    legend_->add(new QLabel("Set or User Name(s):"), legendNames_);
    shaded_ = new QCheckBox("Use &3D and Shading");
    shaded_->setChecked(request_.threeD);

    auto* side = new QVBoxLayout;
    side->addWidget(values_);
    side->addWidget(bounds);
    auto* grid = new QGridLayout(properties_);
    grid->addWidget(chart_, 0, 0);
    grid->addLayout(side, 0, 1);
    grid->addWidget(axes_, 1, 0);
    grid->addWidget(legend_, 1, 1);
    grid->addWidget(shaded_, 2, 0, 1, 2);
    return properties_;
  }

  void showState() {
    const bool chart = output_->chosen() == SolutionRequest::CHART;
    // True for the last two of the four labels, Set and User Specified, which are the ones that
    // need names.
    auto named = [](const Choice& choice) { return choice.chosen() >= SolutionRequest::SET; };
    // The mark is taken away, not only greyed, so a chart's request never asks for nonzeros only.
    // It doesn't come back when the user returns to text.
    if (chart) nonzero_->setChecked(false);
    nonzero_->setEnabled(!chart);
    properties_->setEnabled(chart);
    bins_->setEnabled(chart_->chosen() == HISTO);
    axisNames_->setEnabled(named(*axes_));
    legendNames_->setEnabled(named(*legend_));
  }

  // Infinity of either sign shows as None; readBound finds the sign again through its argument
  // `none`.
  static QString boundText(double bound) { return std::isinf(bound) ? "None" : QString::number(bound); }

  // An empty field or None, in any case of letters, gives the infinity passed in: for a lower
  // bound -HUGE_VAL. Since that has returned already, anything the parser then calls none or bad
  // is refused, and the field is selected for another try.
  [[nodiscard]] bool readBound(QLineEdit& field, double none, double& bound, const char* which) {
    const QString text = field.text();
    bool isNone = text.isEmpty() || text.compare("None", Qt::CaseInsensitive) == 0, isBad = false;
    bound = none;
    if (isNone) return true;
    bound = ParseDoubleOrNone(text, isNone, isBad);
    if (!isNone && !isBad) return true;
    QMessageBox::warning(this, "TALMO", QString("Input a number or 'None' for %1 bound.").arg(which));
    field.setFocus();
    field.selectAll();
    return false;
  }

  // Refers to the caller's object, which must outlive the dialog. The widgets below are created
  // without a parent and get one when the layouts take them in.
  SolutionRequest& request_;
  NameList *names_, *axisNames_, *legendNames_;
  QLineEdit *header_, *lower_, *upper_;
  QCheckBox *nonzero_, *shaded_;
  Choice *output_, *chart_, *values_, *axes_, *legend_;
  QSpinBox* bins_;
  QGroupBox* properties_;
};

} // namespace

// The dialog is a temporary that lives until ask() has returned, so its reference to the request
// can't outlast this call.
bool askForSolution(SolutionRequest& request, const QStringList& names, const QStringList& sets) {
  return SolutionDialog(request, names, sets).ask();
}
