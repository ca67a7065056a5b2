/*
 * Keeps one window that lists the solutions a run has found, shows those the user marks and makes
 * one of them current. offerSolutions fills it, and the names for the tradeoff column follow as
 * soon as the engine answers. To view solutions, the window restores them in the engine one after
 * another, captures what is written and then puts solution 1 back. To select one, it restores that
 * one, leaves it in the engine and closes. Solutions count from 1 in the engine's calls and from 0
 * in the list and for charts.
 */
#include "gui/runs/next_best.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFontDatabase>
#include <QHeaderView>
#include <QLabel>
#include <QMessageBox>
#include <QPointer>
#include <QPushButton>
#include <QTreeWidget>
#include <QVBoxLayout>

#include "engine/compiler/name_queries.h"
#include "engine/core/codes.h"
#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/messages/errmsh.h"
#include "engine/solver/SOLVER.h"
#include "engine/solver/multiple_solutions.h"
#include "gui/basics/desk.h"
#include "gui/basics/help.h"
#include "gui/charts/chart_window.h"
#include "gui/charts/solution_chart.h"
#include "gui/documents/text_document.h"
#include "gui/runs/model_run.h"
#include "gui/session/output.h"
#include "gui/session/session.h"

namespace {

// What the work writes. Messages stand there, too, not in a box for each solution. Duals were not computed.
std::string textOf(ENGINESTATE& state, const std::function<void()>& work) {
  // The two objects need names: unnamed ones would be gone before work() runs, while these live
  // until the text has been taken.
  const KEPT boxes(state.options.ERRDLG, 0), duals(state.options.DUALCO, 0);
  output().beginReport();
  work();
  return output().endCapture();
}

// Stays open beside the model, so both View and Select check first whether the model's window
// still exists, and then whether the engine is free.
class NextBestWindow : public QDialog {
public:
  NextBestWindow()
      : QDialog(&desk()), list_(new QTreeWidget), tradeoff_(new QComboBox), view_(new QPushButton("&View")),
        select_(new QPushButton("&Select")) {
    setWindowTitle("K-Best Solution Selection");
    const QFont fixed = QFontDatabase::systemFont(QFontDatabase::FixedFont);
    list_->setHeaderLabels({"Solution", "Objective", "Tradeoff"});
    list_->setFont(fixed);
    list_->setRootIsDecorated(false);
    list_->setSelectionMode(QAbstractItemView::ExtendedSelection);
    for (int column : {OBJECTIVE_COLUMN, TRADEOFF_COLUMN})
      list_->headerItem()->setTextAlignment(column, Qt::AlignRight | Qt::AlignVCenter);
    view_->setToolTip("Shows the solutions as TALMO | Solution has shown one last: as reports or as charts");
    tradeoff_->setEditable(true);
    tradeoff_->setFont(fixed);

    auto* layout = new QVBoxLayout(this);
    auto addLabelled = [&](const char* text, QWidget* field) {
      auto* label = new QLabel(text);
      label->setBuddy(field);
      layout->addWidget(label);
      layout->addWidget(field);
    };
    addLabelled("&Candidate Solutions:", list_);
    addLabelled("&Tradeoff Variable:", tradeoff_);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Cancel | QDialogButtonBox::Help);
    pressWithF1(buttons->button(QDialogButtonBox::Help));
    buttons->addButton(view_, QDialogButtonBox::ActionRole);
    buttons->addButton(select_, QDialogButtonBox::AcceptRole);
    layout->addWidget(buttons);

    connect(list_, &QTreeWidget::itemSelectionChanged, this, &NextBestWindow::showState);
    connect(tradeoff_, &QComboBox::currentTextChanged, this, &NextBestWindow::showTradeoffs);
    connect(view_, &QPushButton::clicked, this, &NextBestWindow::view);
    connect(select_, &QPushButton::clicked, this, &NextBestWindow::select);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::close);
    connect(buttons, &QDialogButtonBox::helpRequested, this, [this] { showHelp(windowTitle()); });
    // Each change of the engine's state is another chance to get the names. Once listNames has
    // them it returns at once, until the next offer resets named_.
    connect(&session(), &Session::freeChanged, this, &NextBestWindow::listNames);
  }

  void offer(const std::vector<double>& objectives) {
    model_ = runningModel();
    // model_ turns null by itself when the model's window is destroyed. This flag tells that case
    // from a run that had no model from the start.
    hasModel_ = model_ != nullptr;
    named_ = false;
    list_->clear();
    for (double objective : objectives) {
      // The count is taken before the new row joins the list, so the first row gets the number 1
      // and the second 2.
      auto* row = new QTreeWidgetItem(
          list_, {QString::number(list_->topLevelItemCount() + 1), number(objective), "N/A"});
      for (int column : {OBJECTIVE_COLUMN, TRADEOFF_COLUMN})
        row->setTextAlignment(column, Qt::AlignRight | Qt::AlignVCenter);
    }
    for (int column : {0, 1, 2}) list_->resizeColumnToContents(column);
    // Starts with solution 1, the one the engine holds. Without any solutions nothing is marked,
    // and showState disables both buttons.
    list_->setCurrentItem(list_->topLevelItem(0));
    showState();
    show();
    listNames();
  }

private:
  enum { OBJECTIVE_COLUMN = 1, TRADEOFF_COLUMN = 2 };
  static constexpr int BEST = 1; // the solution that the engine holds until another one is selected
  // Pads to 13 characters with up to seven significant digits, so that the numbers line up in the
  // fixed font: 1234.5 gets seven blanks in front.
  static QString number(double value) { return QString::asprintf("%13.7g", value); }

  // Goes through the rows from the top, so the numbers ascend in whatever order they were marked:
  // the second and the fourth row give 2 and 4.
  std::vector<int> chosen() const { // from 1
    std::vector<int> rows;
    for (int i = 0; i < list_->topLevelItemCount(); ++i)
      if (list_->topLevelItem(i)->isSelected()) rows.push_back(i + 1);
    return rows;
  }

  // View takes one or more solutions, Select exactly one. select() relies on this when it takes
  // the front of the chosen rows without looking whether there is one.
  void showState() {
    const std::size_t count = chosen().size();
    view_->setEnabled(count > 0);
    select_->setEnabled(count == 1);
  }

  // The scalar variables, as soon as the engine has finished the run.
  void listNames() {
    if (named_) return;
    QStringList names;
    // While the engine is busy this gives false, and named_ keeps it, so that the next change of
    // its state tries again.
    named_ = session().ask([&](ENGINESTATE& state) {
      // Variables count from 1. Those whose state is VS_FIXED or above are not offered.
      const auto states = ints(state, state.vars.VARSTATE);
      for (int variable = 1; variable <= state.vars.NSCALARVARS; ++variable)
        if (states[variable] < VS_FIXED) names << QString::fromStdString(GTSCLR(state, variable));
    });
    if (!named_) return;
    const QString last = tradeoff_->currentText();
    // Clearing and filling the box would call showTradeoffs for each change of its text. With the
    // signals blocked it runs once, at the end.
    const QSignalBlocker quiet(tradeoff_);
    tradeoff_->clear();
    tradeoff_->addItems(names);
    // A name chosen before stays chosen if this model has it, too. Otherwise indexOf gives -1,
    // which becomes 0, the first name.
    tradeoff_->setCurrentIndex(std::max(0, int(names.indexOf(last))));
    showTradeoffs();
  }

  // Also runs at each keystroke, as the box can be edited, so unfinished names reach the engine as
  // well. It must therefore stay without messages, which is why it uses ask.
  void showTradeoffs() {
    std::vector<double> values;
    const std::string name = tradeoff_->currentText().trimmed().toUpper().toStdString();
    // Without values the column shows N/A.
    (void)session().ask([&](ENGINESTATE& state) { (void)GETMULTIMIPTRADEOFFS(state, name, values); });
    // Rows without a value fall back to N/A: with two values for three rows, the third shows it.
    for (int i = 0; i < list_->topLevelItemCount(); ++i)
      list_->topLevelItem(i)->setText(TRADEOFF_COLUMN, i < int(values.size()) ? number(values[i]) : "N/A");
  }

  // Only a model that was there and is gone ends the window. A run without a model passes, and the
  // work is then done on what the engine holds.
  bool hasWindow() {
    if (model_ || !hasModel_) return true;
    end("The model's window is closed.");
    return false;
  }

  void end(const char* reason) {
    QMessageBox::information(this, "TALMO", reason);
    close();
  }
  void endWithoutSolutions() { end("These solutions are gone: another model has taken their place."); }

  // What one solution gave while the engine worked. The windows are made from it later, when runOn
  // has returned.
  struct View {
    QString name;
    std::string report;
    std::vector<ChartData> charts;
  };

  // As the command Solution was last asked to show a solution: a report, or a chart of some values. False:
  // the engine is busy.
  [[nodiscard]] bool viewsOf(const std::vector<int>& rows, std::vector<View>& views) const {
    // A copy, so that the work here can't change the choices kept with the model. Without a model
    // the defaults apply.
    SolutionRequest request = model_ ? model_->choices.solution : SolutionRequest();
    const QString prefix = model_ ? name() + " - " : "",
                  file = model_ && !model_->path.isEmpty() ? model_->path : name();
    return runOn(model_, [&](ENGINESTATE& state) {
      for (int row : rows) {
        // A solution that can't be restored is left out. If none remains, view() tells that they
        // are gone.
        if (RESTOREMULTISOL(state, row) != 0) continue;
        View view{prefix + "Solution " + QString::number(row), "", {}};
        // For a chart the captured text is dropped; textOf is called for the settings it makes.
        // Solutions count from 0 here: the third row, 3, is passed as 2.
        if (request.output == SolutionRequest::CHART)
          textOf(state, [&] { view.charts = collect(state, request, {row - 1}, file); });
        else
          view.report = textOf(state, [&] { reportSolution(state, request); });
        views.push_back(std::move(view));
      }
      constexpr int NOMEMORY = 1;
      // The loop leaves the last restored solution in the engine, so the best is put back.
      // Otherwise a mere look would change the current solution.
      if (RESTOREMULTISOL(state, BEST) == NOMEMORY) ERRMSH(state, MSG_NOMEMORY);
    });
  }

  void view() {
    if (!hasWindow()) return;
    std::vector<View> views;
    if (!viewsOf(chosen(), views)) return;
    if (views.empty()) return endWithoutSolutions();
    for (View& view : views) {
      showReport(WINDOW_SOLUTION, view.name, view.report, model_);
      for (ChartData& chart : view.charts) {
        auto* window = new ChartWindow(std::move(chart));
        window->modelName = view.name;
        window->source = model_.data();
        desk().show(window);
      }
    }
  }

  void select() {
    if (!hasWindow()) return;
    const int row = chosen().front();
    int result = 0;
    std::string report;
    const bool done = runOn(model_, [&](ENGINESTATE& state) {
      // 0 means restored. 1 means too little memory: that is told, and the window stays open for
      // another try. Anything above 1 means that the solutions are gone, which ends the window.
      result = RESTOREMULTISOL(state, row);
      if (result == 1) ERRMSH(state, MSG_NOMEMORY);
      // Runs only after a restore that worked; what it writes becomes the report shown below.
      if (result == 0) report = textOf(state, [&] { ENDRUN(state); });
    });
    if (!done || result == 1) return;
    if (result > 1) return endWithoutSolutions();
    if (model_) desk().bringToFront(model_);
    showReport(WINDOW_SOLUTION, name(), report, model_);
    close();
  }

  QString name() const { return model_ ? model_->modelName : ""; }

  QTreeWidget* list_;
  QComboBox* tradeoff_;
  QPushButton *view_, *select_;
  QPointer<TextDocument> model_;
  bool hasModel_ = false;
  bool named_ = false; // the names of its variables are listed
};

} // namespace

// Closing only hides the window, so the next run fills the same one. It is a child of the desk and
// is destroyed with it; the QPointer then turns null instead of dangling.
void offerSolutions(const std::vector<double>& objectives) {
  static QPointer<NextBestWindow> window;
  if (!window) window = new NextBestWindow;
  window->offer(objectives);
}
