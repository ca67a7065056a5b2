// Windows that are closed while the engine works for them. Whatever has called the engine must find them when
// it goes on, and afterwards nothing is left of them.
#include <QSplitter>

#include "engine/core/option_state.h"
#include "engine/generator/matrix_order.h"
#include "engine/reports/list_tables.h"
#include "gui/runs/model_run.h"
#include "gui/views/matrix_picture.h"
#include "gui/views/outline.h"
#include "tests/gui/gui_test.h"

// Starts work in the engine and closes windows while it goes on. during() waits for the first sign
// that the session is no longer free and then queues the closing, which runs in the event loop
// that the work keeps alive. closeEverything() notes the windows in closed_ before it closes them.
// They have to exist as long as a slow run may need them and be gone afterwards, while the model
// that is being worked on refuses to close.
class ClosingTest : public GuiTest {
  Q_OBJECT

  static constexpr const char* MODEL =
      "SETS: S /A, B/: X, C; ENDSETS\nDATA: C = 5 3; ENDDATA\n"
      "MAX = @SUM( S: C * X) + Y;\n@FOR( S( I): [CAP] X( I) <= C( I));\nY <= 9;\n";
  // It needs a second to be generated.
  static constexpr const char* PAUSE =
      "CALC: BEGUN = @TIME(); @WHILE( @TIME() #LT# BEGUN + 1: NOW = 1); ENDCALC";

  // A QPointer turns null when its widget is deleted. That tells a window that is merely closed
  // from one that no longer exists.
  QList<QPointer<QWidget>> closed_;
  QPointer<TextDocument> model_;

  OutlineView& outline() { return *model_->findChild<OutlineView*>(); }

  // The refusal is a modal box, so its answer has to be waiting before the attempt is made.
  void refused(const std::function<void()>& close) {
    answer("TALMO Error Message", [](QDialog& error) { error.accept(); });
    close();
  }

  // By all the ways there are.
  void closeEverything(bool isSlow) {
    for (Document* document : mainWindow().documents())
      if (document != model_) closed_ << document << document->parentWidget();
    if (isSlow) refused([] { mainWindow().close(); });
    if (isSlow) refused([this] { pick("File|Exit"); });
    if (mainWindow().top() != model_) pick("File|Close");
    refused([this] { mainWindow().close(model_); });
    refused([this] { model_->parentWidget()->close(); });
    mainWindow().bringToFront(model_);
    if (model_->panes().count() > 1) {
      // The outline is noted while it can still be found, for the command after this takes it
      // away.
      closed_ << &outline();
      pick("TALMO|Browser");
    }
    mainWindow().action(Command::CloseAllExceptThis)->trigger();
    QCOMPARE(mainWindow().documents().size(), 1);
  }

  // As soon as the engine begins to work.
  void during(const std::function<void()>& run, const std::function<void()>& act) {
    bool begun = false;
    const auto watch = connect(&session(), &Session::freeChanged, this, [&] {
      // The session signals more than once in a run, and exchange() lets the first signal through
      // alone. The call is queued so that windows aren't closed in the middle of the signal,
      // before the caller has begun to wait.
      if (!std::exchange(begun, true)) QMetaObject::invokeMethod(this, act, Qt::QueuedConnection);
    });
    run();
    disconnect(watch);
    QVERIFY(begun);
  }

private Q_SLOTS:
  void leavesWhatIsAtWork_data() {
    QTest::addColumn<std::function<void()>>("run");
    QTest::addColumn<bool>("isSlow");
    QTest::addColumn<int>("reports"); // that come although everything was closed
    auto row = [](const char* name, bool isSlow, int reports, const std::function<void()>& run) {
      QTest::newRow(name) << run << isSlow << reports;
    };
    // The rows are built before the windows exist, so whatever a run needs is looked up when the
    // run is called.
    auto ordersPicture = [this] {
      for (Document* document : mainWindow().documents())
        if (auto* picture = qobject_cast<MatrixPicture*>(document)) return picture->permute(ORDER_TRIANGULAR);
    };
    row("solve", true, 1, [this] { pick("TALMO|Solve"); });
    row("statistics", true, 1, [this] { pick("TALMO|Model Statistics"); });
    row("picture", true, 1, [this] { pick("TALMO|Picture"); });
    row("picture in order", true, 0, ordersPicture);
    row("outline", true, 0, [this] { outline().refresh(); });
    row("outline's list", true, 0, [this] { outline().report(REPORT_ALLSETS, false); });
    row("outline's solution", true, 0, [this] { outline().showSolution(); });
    // Changing windows starts work without waiting for it. The row has to wait itself, since
    // during() stops listening as soon as run() returns.
    row("outline of the next window", true, 0, [this] {
      mainWindow().bringToFront(mainWindow().documents()[1]);
      pick("Window|Send To Back");
      QTRY_VERIFY(!closed_.isEmpty() && session().isFree());
    });
    row("range", false, 1, [this] { pick("TALMO|Range"); });
    row("formulation", false, 1, [this] {
      answer("View Formulation", [](QDialog& dialog) { dialog.accept(); });
      pick("TALMO|Look");
    });
    row("chosen solution", false, 1, [this] {
      answer("Solution Report or Chart", [](QDialog& dialog) { dialog.accept(); });
      pick("TALMO|Solution");
    });
  }

  void leavesWhatIsAtWork() {
    QFETCH(std::function<void()>, run);
    QFETCH(bool, isSlow);
    QFETCH(int, reports);
    closed_.clear();
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.DUALCO = 2; })); // for the ranges
    model_ = model();
    type(MODEL);
    pick("TALMO|Picture");
    mainWindow().bringToFront(model_);
    pick("TALMO|Solve"); // its report is closed, too
    mainWindow().bringToFront(model_);
    pick("TALMO|Browser");
    // Added after the first solve and the picture, so that these preparations don't take the extra
    // second as well.
    if (isSlow) model_->editor().appendPlainText(PAUSE);
    // Quick rows make no check during the run, so for them it counts as done.
    bool checked = !isSlow;
    auto check = [&] { // after all that the closing has set off
      checked = true;
      for (const QPointer<QWidget>& window : closed_) QVERIFY2(window, "it may be at work");
    };
    during(run, [&] {
      closeEverything(isSlow);
      if (isSlow) QMetaObject::invokeMethod(this, check, Qt::QueuedConnection);
    });
    QVERIFY(checked);
    QVERIFY(model_);
    QCOMPARE(mainWindow().documents().size(), 1 + reports);
    // Deletion may be left to the event loop, so it is given time. In a slow row these same
    // pointers were still set during the run.
    for (const QPointer<QWidget>& window : closed_) QTRY_VERIFY(!window);
    QVERIFY(session().isFree());
  }

  void knowsWhoseSolutionItHolds() {
    start();
    type("MAX = X; X <= 3;");
    // The older window is solved last, and thus it must own the solution in the end.
    TextDocument* next = model();
    TextDocument* first = newModel();
    type(QString("MAX = Y; Y <= 4;") + PAUSE);
    during([this] { pick("TALMO|Solve"); },
           [&] { // chosen in a menu that has stood open since before the first run ended
             // This waits inside the first pick, which hasn't returned yet. When it goes on, it
             // must not claim for its own model the solution that has replaced it.
             QTRY_VERIFY(session().isFree());
             runModel(*next, RUN_SOLVE);
           });
    QVERIFY(holdsSolutionOf(next));
    QVERIFY(!holdsSolutionOf(first));
  }

  void leavesWhatIsOpenedAgain() {
    start();
    type(QString(MODEL) + PAUSE);
    pick("Edit|Find");
    during([this] { pick("TALMO|Solve"); },
           [this] {
             mainWindow().tools().first()->close();
             // Find is opened again while the engine still works. What is cleared away after the
             // run must be the closed window and not this one.
             QTimer::singleShot(0, this, [this] { pick("Edit|Find"); });
           });
    QTest::qWait(1);
    QCOMPARE(mainWindow().tools().size(), 1);
  }
};

GUI_TEST(ClosingTest)
#include "closing_test.moc"
