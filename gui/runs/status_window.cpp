/*
 * Shows the solver's figures in a dialog and, when a run lasts, opens and closes it unasked. A
 * constant table pairs each label with a function that makes text from a SolverFigures; makeGroup
 * turns the rows into fields, and refresh() fills them all from one snapshot. The dialog's timer,
 * a changed interval and the signal figuresTold lead to refresh(). A second timer, runWatch, opens
 * the dialog for a long run, and the signal freeChanged lets runMayHaveEnded hide it again.
 */
#include "gui/runs/status_window.h"

#include <QApplication>
#include <QDialog>
#include <QDialogButtonBox>
#include <QFontDatabase>
#include <QFormLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QSpinBox>
#include <QStatusBar>
#include <QTimer>

#include <cmath>

#include "engine/core/codes.h"
#include "gui/basics/desk.h"
#include "gui/runs/model_run.h"
#include "gui/session/session.h"
#include "gui/session/solver_figures.h"

// Rounds before splitting, so that a carry reaches all fields: 3599.6 becomes 3600 and gives
// 01:00:00. Two digits are a minimum, so 100 hours give 100:00:00.
QString runtimeText(double runtime) {
  const qint64 seconds = std::llround(runtime);
  const QChar zero = '0';
  return QString("%1:%2:%3")
      .arg(seconds / 3600, 2, 10, zero)
      .arg(seconds / 60 % 60, 2, 10, zero)
      .arg(seconds % 60, 2, 10, zero);
}

namespace {

const QString NOTHING = ". . .";

QString number(double value) {
  // Negated so that NaN, for which the comparison is false, ends here too, like infinities and the
  // NOVALUE that best and bound start with.
  if (!(std::fabs(value) < SolverFigures::NOVALUE)) return NOTHING;
  return QString::asprintf("%g", value == 0 ? 0 : value); // no -0
}

QString count(int value) {
  return value < 0 ? NOTHING : QString::number(value);
}

// An index outside the array, such as the status -1 at the start, gives other instead of a read
// past the end. So does an empty entry: solver 4 shows the dots.
template <std::size_t SIZE>
QString name(const char* const (&names)[SIZE], int index, const QString& other = NOTHING) {
  return index >= 0 && index < int(SIZE) && *names[index] ? names[index] : other;
}

QString className(const SolverFigures& now) {
  const int model = now.counts[STATUS_MODELCLASS];
  return name(MODELCLASSNAMES, model) + (model > 0 && now.semidefinite ? "/POSD" : "");
}

QString statusName(const SolverFigures& now) {
  constexpr const char* NAMES[] = {"Unknown",   "Global Opt", "Global Opt", "Infeasible",
                                   "Unbounded", "Feasible",   "Inf or Unb", "Near Opt",
                                   "Local Opt", "Local Inf",  "Feas/Cut",   "Numeric Err"};
  return name(NAMES, now.progress.status, "Unknown");
}

QString solverName(const SolverFigures& now) {
  constexpr const char* NAMES[] = {"", "Global", "Multistart", "B-and-B", "", "Debugger", "", "BNP"};
  return name(NAMES, now.progress.solver);
}

// The item is a template argument because Row::text is a plain function pointer, which carries no
// captured value.
template <int ITEM>
QString counted(const SolverFigures& now) {
  return count(now.counts[ITEM]);
}

struct Row {
  const char* label;
  QString (*text)(const SolverFigures& now);
};
struct Group {
  const char* title;
  std::vector<Row> rows;
};
// Two columns of groups, filled from the top.
const std::vector<Group> COLUMNS[] = {
    {{"Solver Status",
      {{"Model Class:", className},
       {"State:", statusName},
       {"Objective:", [](const SolverFigures& now) { return number(now.progress.objective); }},
       {"Infeasibility:", [](const SolverFigures& now) { return number(now.progress.infeasibility); }},
       {"Iterations:", [](const SolverFigures& now) { return count(now.progress.iterations); }}}},
     {"Extended Solver Status",
      {{"Solver Type:", solverName},
       {"Best Obj:", [](const SolverFigures& now) { return number(now.progress.best); }},
       {"Obj Bound:", [](const SolverFigures& now) { return number(now.progress.bound); }},
       {"Steps:", [](const SolverFigures& now) { return count(now.progress.steps); }},
       {"Active:", [](const SolverFigures& now) { return count(now.progress.active); }}}}},
    {{"Variables",
      {{"Total:", counted<STATUS_VARIABLES>},
       {"Nonlinear:", counted<STATUS_NLVARIABLES>},
       {"Integers:", counted<STATUS_INTEGERS>}}},
     {"Constraints",
      {{"Total:", counted<STATUS_CONSTRAINTS>}, {"Nonlinear:", counted<STATUS_NLCONSTRAINTS>}}},
     {"Nonzeros", {{"Total:", counted<STATUS_NONZEROS>}, {"Nonlinear:", counted<STATUS_NLNONZEROS>}}},
     {"Generator Memory Used (K)",
      {{"", [](const SolverFigures& now) { return QString::number(now.memory); }}}},
     {"Elapsed Runtime (hh:mm:ss)",
      {{"", [](const SolverFigures& now) { return runtimeText(now.runtime); }}}}}};

class StatusWindow : public QDialog {
public:
  StatusWindow() : QDialog(&desk()) {
    constexpr int INTERVAL = 2, LONGEST = 1000000;
    setAttribute(Qt::WA_ShowWithoutActivating); // the user goes on typing
    auto* columns = new QHBoxLayout;
    for (const std::vector<Group>& groups : COLUMNS) {
      auto* column = new QVBoxLayout;
      for (const Group& group : groups) column->addWidget(makeGroup(group));
      column->addStretch();
      columns->addLayout(column);
    }
    interval_ = new QSpinBox;
    interval_->setRange(0, LONGEST);
    interval_->setValue(INTERVAL);
    interval_->setToolTip("Seconds between two looks at the solver");
    auto* form = new QFormLayout;
    form->addRow("&Update Interval:", interval_);
    auto* buttons = new QDialogButtonBox;
    interrupt_ = buttons->addButton("&Interrupt Solver", QDialogButtonBox::ActionRole);
    auto* close = buttons->addButton("&Close", QDialogButtonBox::RejectRole);
    close->setDefault(true);
    auto* bottom = new QHBoxLayout;
    bottom->addLayout(form);
    bottom->addStretch();
    bottom->addWidget(buttons);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(columns);
    layout->addLayout(bottom);

    // Connected after setValue and after the fields exist: refresh() uses interrupt_, which must
    // not happen in a half-built window.
    connect(interval_, &QSpinBox::valueChanged, this, &StatusWindow::refresh);
    connect(interrupt_, &QPushButton::clicked, this, askInterrupt);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::close);
    connect(&timer_, &QTimer::timeout, this, &StatusWindow::refresh);
    // A hidden window skips this, since refresh() would start the timer that hideEvent has
    // stopped.
    connect(&session(), &Session::figuresTold, this, [this] {
      if (isVisible()) refresh();
    });
  }

  void refresh() {
    constexpr int SHORTEST = 100, SECOND = 1000;
    const SolverFigures now = solverFigures();
    setWindowTitle("Talmo 15.0 Solver Status" + (now.model.isEmpty() ? "" : " [" + now.model + ']'));
    for (const auto& [field, row] : fields_) field->setText(row->text(now));
    interrupt_->setEnabled(now.solving);
    // Each refresh restarts the timer, so the next tick is a full interval away. An interval of 0
    // gives 100 ms, not a timer that fires without pause; the longest, 1000000 s, makes 1000000000
    // ms and fits an int.
    timer_.start(std::max(interval_->value() * SECOND, SHORTEST));
  }

  bool forRun = false;   // a run has opened it, nobody asked for it
  bool unwanted = false; // somebody has closed it during this run, which may solve many models

protected:
  // Close is the default button, so a Return passed on to QDialog would shut the window when the
  // user ends a number.
  void keyPressEvent(QKeyEvent* event) override {
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (!isReturn || !interval_->hasFocus()) QDialog::keyPressEvent(event); // there it ends the number
  }
  void showEvent(QShowEvent* event) override {
    QDialog::showEvent(event);
    desk().updateCommands();
  }
  void hideEvent(QHideEvent* event) override {
    timer_.stop();
    forRun = false;
    // A hide while the engine is busy counts as a refusal for this run. runMayHaveEnded hides when
    // the session is free, which leaves this false.
    unwanted = !session().isFree();
    QDialog::hideEvent(event);
    if (hasDesk()) desk().updateCommands();
  }

private:
  QGroupBox* makeGroup(const Group& group) {
    const QFont fixed = QFontDatabase::systemFont(QFontDatabase::FixedFont);
    auto* box = new QGroupBox(group.title);
    auto* form = new QFormLayout(box);
    for (const Row& row : group.rows) {
      auto* field = new QLabel;
      field->setFont(fixed);
      field->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
      // Room for a sign, six digits and a three-digit exponent, so that the window keeps its width
      // as the figures change.
      field->setMinimumWidth(QFontMetrics(fixed).horizontalAdvance("-1.23457e+123"));
      if (*row.label)
        form->addRow(row.label, field);
      else
        form->addRow(field);
      fields_.push_back({field, &row});
    }
    return box;
  }

  std::vector<std::pair<QLabel*, const Row*>> fields_;
  QSpinBox* interval_;
  QPushButton* interrupt_;
  QTimer timer_;
};

// Both objects are children of the desk and are deleted with it; the pointers then turn null,
// which the tests below rely on.
QPointer<StatusWindow> window;
QPointer<QTimer> runWatch;

// Called each second until stopped. The return for a modal dialog comes before stop(), so the next
// tick tries again; past that point the watch is over, whether the window opens or not.
void runTakesLong() {
  if (QApplication::activeModalWidget()) return; // it waits for an answer, not for the solver
  runWatch->stop();
  if (isStatusWindowVisible() || (window && window->unwanted)) return;
  showStatusWindow(true);
  window->forRun = true;
}

// freeChanged also comes when a run begins, hence the test of isFree(). The flag forRun has to be
// read before hide(), as hideEvent clears it. A window that the user opened stays, and clearing
// unwanted lets the next run open one.
void runMayHaveEnded() {
  if (!session().isFree()) return;
  runWatch->stop();
  if (!window) return;
  if (window->forRun && window->isActiveWindow()) desk().activateWindow(); // for the keys that follow
  if (window->forRun) window->hide();
  window->unwanted = false;
}

} // namespace

void showStatusWindow(bool visible) {
  if (!visible && !window) return;
  if (!window) { // in the corner, as the reports open elsewhere
    window = new StatusWindow;
    window->refresh();
    window->adjustSize();
    const QRect inner = desk().geometry(), screen = desk().screen()->availableGeometry();
    const int title = desk().frameGeometry().height() - inner.height(); // this window has one, too
    // move() places the frame, hence the title. With the desk's inner corner at (1199, 899), a
    // window of 400 by 300, a status bar of 20 and a title of 30, the frame goes to (800, 550) and
    // the window ends just above the status bar.
    const QPoint corner =
        inner.bottomRight() - window->rect().bottomRight() - QPoint(0, desk().statusBar()->height() + title);
    window->move(std::max(corner.x(), screen.x()), std::max(corner.y(), screen.y()));
  }
  // Also starts the timer again after a hide.
  if (visible) window->refresh();
  window->setVisible(visible);
}

void showStatusOfLongRun() {
  constexpr int MOMENT = 1000;
  if (!runWatch) {
    runWatch = new QTimer(&desk());
    QObject::connect(runWatch, &QTimer::timeout, runWatch, runTakesLong);
    QObject::connect(&session(), &Session::freeChanged, runWatch, runMayHaveEnded);
  }
  // A timer that already ticks is left alone, as calls less than a second apart would otherwise
  // put the opening off each time.
  if (!runWatch->isActive()) runWatch->start(MOMENT);
}

bool isStatusWindowVisible() {
  return window && window->isVisible();
}
