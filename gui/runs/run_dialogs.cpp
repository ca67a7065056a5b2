// The runs that ask something first, and the question that stops one.
#include <QFormLayout>
#include <QGroupBox>
#include <QMessageBox>
#include <QRadioButton>

#include <limits>

#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/session/look.h"
#include "engine/solver/SOLVER.h"
#include "gui/basics/desk.h"
#include "gui/basics/form_dialog.h"
#include "gui/basics/number_field.h"
#include "gui/runs/model_run.h"

// Goes to the engine twice: first to hand over the text and count its lines, which limit the
// fields, then to write the rows. The dialog stands between the two, outside the engine's work. A
// model without lines ends this without a dialog.
void askLook(TextDocument& model) {
  constexpr int INDENT = 4;
  int lines = 0;
  if (!runOn(model, [&](ENGINESTATE& state) { lines = state.text.NLINES; }) || lines == 0) return;

  RunChoices& choices = model.choices;
  FormDialog dialog("View Formulation");
  QGroupBox rows("&Rows to View");
  QRadioButton all("&All"), selected("&Selected");
  (choices.looksAtAll ? all : selected).setChecked(true);
  // The last row can't lie before the first: with 20 lines and 5 as the first row, it goes from 5
  // to 20. The connection below keeps this so while the first row is changed.
  NumberField first(1, lines, choices.firstRow), last(first.value(), lines, choices.lastRow);
  QObject::connect(&first, &QSpinBox::valueChanged, &last, &NumberField::setLeast);
  QFormLayout form(&rows);
  form.addRow(&all);
  form.addRow(&selected);
  form.addRow("&Beginning Row:", &first);
  form.addRow("&Ending Row:", &last);
  // The fields and their labels can be used only while Selected is on, from the start and after
  // each switch.
  for (NumberField* field : {&first, &last})
    for (QWidget* each : {static_cast<QWidget*>(field), form.labelForField(field)}) {
      each->setEnabled(selected.isChecked());
      QObject::connect(&selected, &QRadioButton::toggled, each, &QWidget::setEnabled);
    }
  dialog.form().addRow(&rows);
  if (!dialog.ask()) return;

  choices.looksAtAll = all.isChecked();
  choices.firstRow = first.value();
  choices.lastRow = last.value();
  const int from = choices.looksAtAll ? 1 : choices.firstRow,
            to = choices.looksAtAll ? lines : choices.lastRow;
  reportOn(model, WINDOW_FORMULATION, [=](ENGINESTATE& state) {
    const KEPT whole(state.options.LINLEN, HUGECOUNT); // a window has no page's edge
    LOOK2(state, from, to, true, true, true, INDENT);
  });
}

// The index is stored before the run, because runModel is given only the mode. It is also what the
// dialog proposes next time.
void askScenario(TextDocument& model) {
  FormDialog dialog("Generate Scenario");
  NumberField index(1, std::numeric_limits<int>::max(), model.choices.scenario,
                    "Input a positive integer corresponding to the scenario index.");
  dialog.form().addRow("&Scenario Index:", &index);
  if (!dialog.ask()) return;
  model.choices.scenario = index.value();
  runModel(model, RUN_SCENARIO);
}

// The run goes on meanwhile; the question closes when it has ended.
void askInterrupt() {
  // On the heap, because open() returns at once and the box outlives this function; it deletes
  // itself when closed.
  auto* question = new QMessageBox(QMessageBox::Question, "TALMO", "Interrupt the Solver?",
                                   QMessageBox::Yes | QMessageBox::No, &desk());
  question->setAttribute(Qt::WA_DeleteOnClose);
  QObject::connect(question, &QMessageBox::accepted, [] { session().interrupt(); });
  // The signal doesn't say which way the state has changed, hence the test of isFree. With the
  // question as context, the connection ends when the box is deleted.
  QObject::connect(&session(), &Session::freeChanged, question, [question] {
    if (session().isFree()) question->reject();
  });
  question->open();
}
