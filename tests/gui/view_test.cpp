// Views of a model: its outline, grids of its values, and the picture of its matrix.
#include <QClipboard>
#include <QLineEdit>
#include <QTableView>

#include "engine/core/option_state.h"
#include "engine/reports/list_tables.h"
#include "gui/views/grid.h"
#include "gui/views/matrix_picture.h"
#include "gui/views/outline.h"
#include "tests/gui/gui_test.h"

// Opens the outline, grids and matrix picture of typed models and compares their contents with
// texts and sizes worked out by hand. The outline is filled by the engine a while after it opens,
// so the slots poll it; once filled, it is written as one line by names() and compared as a whole.
// Several slots also check what a view must not do: run a CALC section, ask a question, take the
// solution away or start the engine again. They notice runs by counting the freeChanged signals of
// the session. The matrix pictures are partly built directly from made-up data, without an engine.
class ViewTest : public GuiTest {
  Q_OBJECT

  static constexpr const char* MODEL = "TITLE Shop;\nSETS: S /A, B/: X, C; ENDSETS\nDATA: C = 5 3; ENDDATA\n"
                                       "MAX = @SUM( S: C * X) + Y;\n@FOR( S( I): [CAP] X( I) <= C( I));\n"
                                       "Y + X( @INDEX( A)) <= 9;\n";

  static QStringList names(const QAbstractItemModel& tree, const QModelIndex& parent = {}) {
    QStringList all;
    // Each entry is followed by its children in brackets, to any depth: a set S with X and C below
    // it becomes S (X C). An entry without children gets no brackets.
    for (int row = 0; row < tree.rowCount(parent); ++row) {
      const QModelIndex entry = tree.index(row, 0, parent);
      all << entry.data().toString();
      const QStringList below = names(tree, entry);
      if (!below.isEmpty()) all << "(" + below.join(' ') + ")";
    }
    return all;
  }

  // A matrix with a coefficient on the diagonal of every row.
  static MatrixData diagonal(int size) {
    MatrixData data;
    for (int i = 0; i < size; ++i) {
      data.rownames.push_back(std::to_string(i));
      data.columnnames.push_back("X" + std::to_string(i));
      // One entry for each column, in the row of the same number: -1 in even columns, 2.5 in odd
      // ones. The flag is set in column 3 alone, so that the picture has one entry that differs.
      data.columns.push_back({{i, i == 3, i % 2 ? 2.5 : -1}});
    }
    return data;
  }

private Q_SLOTS:
  void outlinesAModel() {
    start();
    type(MODEL);
    pick("TALMO|Browser");
    auto* outline = model()->findChild<OutlineView*>();
    QVERIFY(outline);
    // The top entry is there before its children are, so their number tells when the engine has
    // answered.
    QTRY_VERIFY(outline->model()->rowCount(outline->model()->index(0, 0)) > 0);
    outline->expandAll();
    picture(mainWindow(), "outline");
    // Row 1 is the objective and row 4 the last constraint. Rows 2 and 3 have the name CAP and so
    // are missing among the unnamed ones.
    QCOMPARE(names(*outline->model()).join(' '),
             QString("MODEL Shop: (SETS: (S (X C)) ROWS: (CAP <UNNAMED ROWS> (1 4)) SCALARS: (Y))"));

    const QModelIndexList found =
        outline->model()->match(outline->model()->index(0, 0), Qt::DisplayRole, "X", 1, Qt::MatchRecursive);
    QCOMPARE(found.size(), 1);
    outline->setCurrentIndex(found[0]);
    pick("TALMO|Solve");
    outline->report(REPORT_ATTRIBUTE, true);
    auto* grid = qobject_cast<GridWindow*>(window("Grid Report - TALMO1: X"));
    QVERIFY(grid);
    picture(*grid, "grid");
    grid->view().selectAll();
    pick("Edit|Copy");
    // The values of C limit X to 5 and 3. X( A) goes to its limit although it takes from Y, as it
    // earns 5 for each unit and Y only 1.
    QCOMPARE(QApplication::clipboard()->text(), QString("VARIABLE\tPRIMAL\nX( A)\t5\nX( B)\t3"));

    // With the heading of the sets as the current entry, the report has to cover both attributes,
    // not only the X chosen before.
    outline->setCurrentIndex(outline->model()->index(0, 0, outline->model()->index(0, 0))); // all sets
    outline->report(REPORT_SETTABLE, false);
    const QString report = text(window("Talmo Report - TALMO1"));
    QVERIFY2(report.contains("  X\n") && report.contains("  C\n"), qPrintable(report));
  }

  void leavesTheKeysThatWriteToTheText() {
    start();
    type("MAX = X;");
    model()->editor().moveCursor(QTextCursor::End);
    pick("TALMO|Browser");
    auto* outline = model()->findChild<OutlineView*>();
    QTRY_VERIFY(outline->hasFocus());
    QTest::keyClick(outline, Qt::Key_Down);
    QVERIFY(outline->hasFocus());
    // The focus is asked for again at each key: the first one has to move it from the outline to
    // the text, where the others follow. The key before, Down, is one that the outline keeps.
    for (const char key : {'\r', 'X', '<', '4', ';'}) QTest::keyClick(QApplication::focusWidget(), key);
    QCOMPARE(text(model()), "MAX = X;\nX<4;");
  }

  void copiesWholeNumbers() {
    LISTTABLE table;
    table.rows = table.columns = 1;
    table.cells = {CELL(123456789.123)};
    GridTable grid(table, {"X"});
    // Shown with eight significant digits, which suits a narrow column; the WHOLE role gives the
    // digits that this drops.
    QCOMPARE(grid.index(0, 0).data(), QVariant("1.2345679E+08"));
    QCOMPARE(grid.index(0, 0).data(GridTable::WHOLE), QVariant("123456789.123"));
  }

  void tellsWhyThereIsNoOutline() {
    start();
    type("MAX = X;\nX <= 3 +;");
    // At the start, so that the check of the position below would notice if the outline moved the
    // cursor to the mistake.
    model()->editor().moveCursor(QTextCursor::Start);
    pick("TALMO|Browser");
    auto* outline = model()->findChild<OutlineView*>();
    auto shown = [&] { return names(*outline->model()).join(' '); };
    // The lambda reads the tree anew at every try; a text fetched once would never change.
    QTRY_VERIFY2(shown().contains("syntax error") && shown().contains("2]  X <= 3 +"), qPrintable(shown()));
    picture(mainWindow(), "outline-mistake");
    QCOMPARE(model()->editor().textCursor().position(), 0);
    // The outline tells of the mistake in its tree, but Solve opens a dialog, so the answer is
    // needed only from here on.
    answer("TALMO Error Message", [](QDialog& error) { error.accept(); });
    pick("TALMO|Solve");
    QVERIFY2(shown().contains("syntax error"), qPrintable(shown()));
    type("MAX = X;\nX <= 3;");
    outline->refresh();
    QTRY_VERIFY2(shown().contains("SCALARS"), qPrintable(shown()));
  }

  void outlinesAsSoonAsTheEngineIsFree() {
    start();
    // The loop keeps the engine at work for 0.3 seconds, long enough for the menu to be used
    // meanwhile.
    type("MAX = X; X <= 3; CALC: T = @TIME(); @WHILE( @TIME() #LT# T + 0.3: N = 1); ENDCALC");
    // Queued, so that the menu isn't used from within the signal, and for one time only, because
    // the look for the outline emits freeChanged as well.
    connect(
        &session(), &Session::freeChanged, this, [this] { pick("TALMO|Browser"); },
        static_cast<Qt::ConnectionType>(Qt::QueuedConnection | Qt::SingleShotConnection));
    // Kept from before the solve, since another window may be in front afterwards.
    TextDocument* solved = model();
    pick("TALMO|Solve");
    auto* outline = solved->findChild<OutlineView*>();
    // The outline has to exist as soon as the solve returns, even if its contents come later.
    QVERIFY(outline);
    QTRY_VERIFY(names(*outline->model()).join(' ').contains("SCALARS"));
  }

  void beginsNothingAnewAfterAnInterrupt() {
    start();
    type("MAX = X; X <= 3; CALC: T = @TIME(); @WHILE( @TIME() #LT# T + 3: N = 1); ENDCALC");
    QTimer stopping; // a solve that has only just begun may forget the first
    connect(&stopping, &QTimer::timeout, [] { session().interrupt(); });
    auto openAndStop = [&] {
      pick("TALMO|Browser");
      stopping.start(20);
    };
    connect(&session(), &Session::freeChanged, this, openAndStop,
            static_cast<Qt::ConnectionType>(Qt::QueuedConnection | Qt::SingleShotConnection));
    // The message about the interrupt is the sign that it has arrived, so the timer may stop only
    // here.
    answer("TALMO Error Message", [&](QDialog& error) {
      stopping.stop();
      error.accept();
    });
    pick("TALMO|Solve");
    int runs = 0;
    const auto counting = connect(&session(), &Session::freeChanged, [&] { ++runs; });
    // Gives an outline that was put off during the solve the chance to begin its look, which would
    // be counted.
    QCoreApplication::processEvents();
    // The lambda refers to a local variable, so the connection must not outlive the slot.
    disconnect(counting);
    QCOMPARE(runs, 0);
  }

  void solvesNothingForAnOutline() {
    start();
    const QString file = QDir::tempPath() + "/talmo-outline-test.txt";
    // A file left from an earlier run would look as if the CALC section had been carried out.
    QFile::remove(file);
    type("[A] MAX = X; X <= 3; CALC: @SOLVE(); @TEXT( '" + file + "') = X; @PAUSE( 'Solved'); ENDCALC");
    pick("TALMO|Browser");
    auto* outline = model()->findChild<OutlineView*>();
    QTRY_COMPARE(names(*outline->model()).join(' '),
                 QString("MODEL: (ROWS: (A <UNNAMED ROWS> (2)) SCALARS: (X))"));
    QVERIFY2(!QFile::exists(file), "it was only to be looked at");
    int runs = 0;
    const auto counting = connect(&session(), &Session::freeChanged, [&] { ++runs; });
    // The focus leaves the outline and comes back, which makes it check the model again. The text
    // is the same, so the engine must not run.
    model()->editor().setFocus();
    outline->setFocus();
    QCoreApplication::processEvents(); // it looks at the model a moment later
    disconnect(counting);
    QCOMPARE(runs, 0);
  }

  void asksNothingForAnOutline() {
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.MREGEN = 0; }));
    type("DATA: N = ?; ENDDATA CALC: M = 2 * N; ENDCALC MAX = X; X <= M;");
    pick("TALMO|Browser"); // a question would wait for ever
    auto* outline = model()->findChild<OutlineView*>();
    // N has no value yet, and M depends on it, but both have to be listed.
    QTRY_VERIFY(names(*outline->model()).join(' ').contains("SCALARS: (N M X)"));
    // From here a question is expected: N = 7 makes M 14, which is the limit of X.
    answer("Talmo Runtime Input", [&](QDialog& question) {
      question.findChild<QLineEdit*>()->setText("7");
      press(question, "OK");
    });
    pick("TALMO|Solve");
    QVERIFY(text(window("Solution Report - TALMO1")).contains("14.00000"));
  }

  void drawsTheMatrix() {
    start();
    type(MODEL);
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.MREGEN = 2; }));
    pick("TALMO|Solve");
    window("Solution Report - TALMO1")->parentWidget()->close();
    pick("TALMO|Picture");
    QVERIFY2(session().facts().solved, "looking at a model takes nothing from it");
    auto* matrix = qobject_cast<MatrixPicture*>(window("Talmo Matrix Picture - TALMO1 (Unpermuted)"));
    QVERIFY(matrix);
    // Three columns, X( A), X( B) and Y, by four rows, the objective included.
    QCOMPARE(matrix->visible(), QRect(0, 0, 3, 4));
    matrix->resize(500, 300);
    picture(*matrix, "matrix");

    pick("File|New"); // another model takes its place in the engine
    type("MAX = Z; Z <= 3;");
    pick("TALMO|Solve");
    // The picture has to work from data of its own: the model that the engine now holds has a
    // single variable, and 3 by 4 would be lost.
    matrix->permute(ORDER_TRIANGULAR);
    QVERIFY(matrix->windowTitle().contains("(Lower Triangular)"));
    QCOMPARE(matrix->visible(), QRect(0, 0, 3, 4));
  }

  void fitsTheMatrixIntoItsWindow() {
    start();
    MatrixPicture few("", diagonal(10)), many("", diagonal(10000));
    // Ten cells of 57 pixels take 570 of the 600 and leave room for the margins. With 10000 rows,
    // a pixel has to stand for several, here 18, which makes 556 pixels.
    QCOMPARE(few.layoutFor({800, 600}).cellheight, 57);
    QCOMPARE(many.layoutFor({800, 600}).rowsperpixel, 18);
    few.resize(800, 600);
    picture(few, "matrix-diagonal");
    many.resize(800, 600);
    picture(many, "matrix-large");
    // Computed at each call, because zooming changes the layout.
    auto middle = [&] { return many.layoutFor(many.size()).matrix.center(); };
    while (many.visible().height() > 10) many.zoom(true, middle());
    picture(many, "matrix-zoomed");
    QVERIFY2(std::abs(many.visible().center().y() - 5000) < 100, "it zooms to where one points");
    const int before = many.visible().height();
    many.zoom(false, middle());
    // Zooming out shows half as many rows again, rounded up to an even number: 10 become 15 and
    // then 16, while 8 become 12.
    QCOMPARE(many.visible().height(), (3 * before / 2 + 1) / 2 * 2);
    few.resize(199, 300);
    picture(few, "matrix-small");
  }
};

GUI_TEST(ViewTest)
#include "view_test.moc"
