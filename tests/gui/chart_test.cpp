// Charts that models ask for, from the text of a CALC section to the window.
#include <QClipboard>
#include <QLabel>
#include <QMessageBox>
#include <QToolTip>

#include "engine/core/option_state.h"
#include "gui/charts/chart_window.h"
#include "gui/charts/solution_chart.h"
#include "tests/gui/gui_test.h"

// Types small models into the main window, solves them by menu and checks the ChartData behind the
// chart window that comes up, with pictures on the side. Where the window doesn't show enough, a
// test calls collect() inside the session afterwards, on the solution that the engine still holds,
// with a SolutionRequest of its own. A dialog's answer is registered before the step that opens
// it, because the dialog may block that step. Options that a test depends on are set in the
// engine's state before the solve.
class ChartTest : public GuiTest {
  Q_OBJECT

  ChartWindow* solveAndFind() {
    // The documents are searched straight after the pick, so this relies on the command coming
    // back when the run is over and its charts are open.
    pick("TALMO|Solve");
    for (Document* document : mainWindow().documents())
      if (auto* chart = qobject_cast<ChartWindow*>(document)) return chart;
    // Null is a result, too: refusesWhatMakesNoChart() counts on it.
    return nullptr;
  }

private Q_SLOTS:
  void drawsValuesOfAttributes() {
    start();
    type("SETS: S /A, B, C/: X; ENDSETS DATA: X = 1 2 3; ENDDATA\n"
         "CALC: @CHARTBAR( 'T', '', 'Y', 'L', X); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    const ChartData& data = chart->data();
    QCOMPARE(data.type, BAR);
    QCOMPARE(data.title, std::string("T"));
    // Joined by a bar, both titles are compared at once and can't be mixed up: the empty x title
    // and 'Y' give "|Y".
    QCOMPARE(data.xtitle + '|' + data.ytitle, std::string("|Y"));
    QCOMPARE(data.values, (std::vector<double>{1, 2, 3}));
    QCOMPARE(data.labels, (std::vector<std::string>{"A", "B", "C"}));
    QCOMPARE(data.legends[0], std::string("L"));
    QCOMPARE(chart->message(), CHART_FINE);

    pick("Window|1 Talmo Chart - TALMO1: T (bar)");
    // The point asked for below belongs to this size: 350 is the middle of 700, and there stands
    // the second of the three bars, B with the value 2.
    chart->resize(700, 480);
    picture(*chart, "chart-window");
    QCOMPARE(chart->tipAt(QPoint(350, 330)), QString("L(B) = 2"));
    pick("Edit|Copy");
    // The image counts device pixels and the widget logical ones. At a ratio of 2 the copy of this
    // window has 1400 x 960.
    QCOMPARE(QApplication::clipboard()->image().size(), chart->size() * chart->devicePixelRatioF());
  }

  void drawsFunctions() {
    start();
    // Drawing runs F over and over with changing X, and F writes Z, Y and HELP. CALC therefore
    // gives X and Z known values first, and writes their sum after the chart.
    type("PROCEDURE F: Z = X^2; Y = 2 * X; HELP = X; ENDPROCEDURE\n"
         "CALC: X = 7; Z = 8; @CHARTPCURVE( 'Square', , , F, X, 0, 1, 'x2', Z, '2x', Y); @WRITE( X + Z); "
         "ENDCALC\n"
         "MAX = Y + HELP; Y + HELP <= 3;");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    // Both curves lie in one vector, 2000 points each. Index 1999 is the end of 'x2' at X = 1,
    // which is 1, and 3999 the end of '2x', which is 2.
    QCOMPARE(chart->data().values.size(), 4000U);
    QCOMPARE(chart->data().values[1999], 1.0);
    QCOMPARE(chart->data().values[3999], 2.0);
    QCOMPARE(chart->data().xtitle, std::string("X"));
    const QString report = text(window("Solution Report - TALMO1")); // all variables are as before
    // 15 is 7 + 8, the values that X and Z had before the chart; 3.000000 is the bound that the
    // objective reaches.
    QVERIFY2(report.contains("15") && report.contains("3.000000"), qPrintable(report));
    QCOMPARE(mainWindow().top(), chart); // the report doesn't hide it
  }

  void drawsASolution() {
    start();
    type("TITLE Shop; SETS: S /A, B/: X, C; ENDSETS DATA: C = 5 3; ENDDATA\n"
         "SUBMODEL M: MAX = @SUM( S: C * X); @FOR( S: X <= C); ENDSUBMODEL\n"
         "CALC: @SOLVE( M); @CHART( 'X C', 'PIE', , 'Shares'); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    const ChartData& data = chart->data();
    QCOMPARE(data.type, PIE);
    // The maximum pushes each X up to its C, so X is 5 and 3. The values of X come first and those
    // of C behind them, in the order of the names in 'X C'.
    QCOMPARE(data.values, (std::vector<double>{5, 3, 5, 3}));
    QCOMPARE(data.labels[1], std::string("X( B)"));
    // The chart's own title is left out in CALC, and the TITLE of the model takes its place.
    QCOMPARE(data.title + data.legends[0], std::string("ShopShares"));
  }

  void namesTheChartThatFails() {
    start();
    type("SETS: S /A, B/: X; ENDSETS DATA: X = 1 -2; ENDDATA\nCALC: @CHARTPIE( 'Shares', 'L', X); ENDCALC");
    QString told;
    // The box may come up after the pick has returned, so the text is stored here and awaited at
    // the end.
    answer("TALMO", [&](QDialog& box) {
      told = textOf(box);
      press(box, "OK");
    });
    // A chart that can't be drawn, here for the -2 among the shares, still gets its window.
    QVERIFY(solveAndFind());
    QVERIFY(!canPick("Edit|Copy")); // there is only the message to see
    QTRY_VERIFY2(told.contains("PIE chart \"Shares\""), qPrintable(told));
  }

  // Else a model could have any file read, or lose a part of its own text.
  void showsTextsAsTheyAreWritten() {
    start();
    // Qt's default text format guesses from tags like these that a text is rich. The unclosed "<5"
    // at the end would then be at risk as well.
    const QString text = "<b>Low</b> <img src='x'> <5";
    QToolTip::showText(mainWindow().pos(), text, &mainWindow());
    int tips = 0;
    // A tooltip is a label and a window of its own, so it is found among the top level widgets and
    // not below the main window.
    for (const QWidget* widget : QApplication::topLevelWidgets())
      if (auto* tip = qobject_cast<const QLabel*>(widget); tip && tip->text() == text)
        tips += tip->textFormat() == Qt::PlainText;
    // 0 would mean that no such tip is there or that its format isn't plain.
    QCOMPARE(tips, 1);
    answer("TALMO", [&](QDialog& box) {
      for (const QLabel* label : box.findChildren<QLabel*>()) QCOMPARE(label->textFormat(), Qt::PlainText);
      press(box, "OK");
    });
    QMessageBox::information(&mainWindow(), "TALMO", text);
  }

  void saysWhatIsMissing() {
    start();
    // Without dual values the request for DUAL at the end has a reason to fail.
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.DUALCO = 0; }));
    type("SETS: S /A, B/: X; ENDSETS SUBMODEL M: MAX = @SUM( S: X); [LIM] @SUM( S: X) <= 3; ENDSUBMODEL\n"
         "CALC: @CHARTBAR( X); @SOLVE( M); @CHART( 'Y', 'BAR'); ENDCALC");
    QStringList told;
    // One handler serves both boxes and is registered twice, once for each.
    auto listen = [&](QDialog& box) {
      told << textOf(box);
      press(box, "OK");
    };
    answer("TALMO", listen);
    answer("TALMO", listen);
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    QTRY_COMPARE(told.size(), 2);
    picture(*chart, "chart-missing");
    // Sorting makes the check independent of which box came first.
    told.sort();
    QVERIFY2(told[0].contains("no values of Y") && told[1].contains("before the model is solved"),
             qPrintable(told.join('\n')));

    SolutionRequest request;
    request.names = "lim";
    request.values = SolutionRequest::DUAL;
    std::vector<ChartData> charts;
    // collect() gives back a chart even if it has nothing to show: the reason stands in its field
    // missing, and prepare() turns the chart down. The name is asked for as "lim" and found as
    // LIM.
    QVERIFY(session().run([&](ENGINESTATE& state) { charts = collect(state, request, {}, ""); }));
    ChartData ready;
    QVERIFY(prepare(charts.at(0), ready) != CHART_FINE);
    QCOMPARE(charts[0].missing, std::string("A dual solution does not exist for this model."));
    QCOMPARE(charts[0].legends[0], std::string("LIM"));
  }

  void leavesAGapForWhatIsMissing() {
    start();
    // No NEED is above 99, so LATE has no members and DAYS no values. For HIGH, N = 50 contradicts
    // X <= 10, so that run has no solution and COST gets no value. For MID the minimum is 2 * 8 =
    // 16.
    type("SETS: CASE /LOW, HIGH, MID/: NEED, COST; LATE( CASE) | NEED( &1) #GT# 99: DAYS; ENDSETS\n"
         "DATA: NEED = 5 50 8; ENDDATA\n"
         "SUBMODEL M: [TOTAL] MIN = 2 * X; X >= N; X <= 10; ENDSUBMODEL\n"
         "CALC: @SET( 'TERSEO', 3); @FOR( CASE( K): N = NEED( K); @SOLVE( M); COST( K) = TOTAL);\n"
         "@CHARTBAR( 'T', , , 'Late', DAYS, 'Cost', COST); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    const ChartData& data = chart->data();
    // Three and not six, since the empty DAYS adds nothing. In object, COST keeps its index 1 all
    // the same.
    QCOMPARE(data.values.size(), 3U);
    QVERIFY(std::isnan(data.values[1]));
    QCOMPARE(data.values[2], 16.0);
    QCOMPARE(data.object, (std::vector<int>{1, 1, 1})); // none of them is LATE's

    SolutionRequest request; // the same from the solution
    request.names = "NEED:COST";
    std::vector<ChartData> charts;
    QVERIFY(session().run([&](ENGINESTATE& state) { charts = collect(state, request, {}, ""); }));
    QCOMPARE(charts.at(0).values.size(), 6U);
    // The three values of NEED come first, so index 4 is COST( HIGH), the gap again.
    QVERIFY(std::isnan(charts[0].values[4]));
  }

  void takesTheUsualNumberOfBins() {
    start();
    // The argument between the legend 'X' and the attribute X is left empty, so the number of bins
    // comes from NUMBIN.
    type("SETS: S /1..9/: X; ENDSETS DATA: X = 1 2 3 4 5 6 7 8 9; ENDDATA\n"
         "CALC: @SET( 'NUMBIN', 3); @CHARTHISTO( 'T', , , 'X', , X); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    QCOMPARE(chart->data().bins, 3);
  }

  void showsAnErrorInFrontOfCharts() {
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.ERRDLG = 0; }));
    type("SETS: S /A, B/: C; ENDSETS DATA: C = 1 2; ENDDATA\nSUBMODEL P: MIN = Y; Y >= 2; Y <= 1; "
         "ENDSUBMODEL\n"
         "CALC: @SOLVE( P); @CHARTBAR( C); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    QCOMPARE(mainWindow().top(), chart); // that there is no solution is an answer
    // The old chart must go, or solveAndFind() would return it in place of the next one.
    mainWindow().closeAll();
    pick("File|New");
    // The bar chart is drawn before @CHARTCURVE fails for want of a second attribute, so a chart
    // and an error compete for the front.
    type("SETS: S /A, B/: X; ENDSETS DATA: X = 1 2; ENDDATA\nCALC: @CHARTBAR( X); @CHARTCURVE( X); ENDCALC");
    QVERIFY(solveAndFind());
    QVERIFY(text(mainWindow().top()).contains("[Error Code:"));
  }

  // Points may stand in one attribute, and arcs have two ends with a name each.
  void takesNamesFromSets() {
    start();
    type("SETS: N /P, Q/; A( N, N) /P Q, Q P/: X1, Y1, X2, Y2; T /1..3/; D /EAST, NORTH/; PT( T, D): AT; "
         "ENDSETS\n"
         "DATA: X1 = 1 2; Y1 = 3 4; X2 = 2 1; Y2 = 4 3; AT = 1 2 3 4 5 6; ENDDATA\n"
         "MAX = Z; Z <= 1;");
    pick("TALMO|Solve");
    for (const char* names : {"X1 Y1 X2 Y2", "AT"}) {
      SolutionRequest request;
      request.names = names;
      request.chart = *names == 'X' ? NETARC : SCATTER;
      std::vector<ChartData> charts;
      QVERIFY(session().run([&](ENGINESTATE& state) { charts = collect(state, request, {}, ""); }));
      QCOMPARE(charts.size(), 1U);
      // Two arcs give four labels, the start and the end of each in turn: P Q, then Q P.
      if (*names == 'X')
        QCOMPARE(charts[0].labels, (std::vector<std::string>{"P", "Q", "Q", "P"}));
      else
        QCOMPARE(charts[0].xtitle + '|' + charts[0].ytitle, std::string("EAST|NORTH"));
    }
  }

  void showsAChartWhileTheEngineWorks() {
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.ERRDLG = 0; }));
    // The chart becomes the last statement of CALC, and the engine has the rest of the model still
    // before it when the chart appears.
    type(QString(LONGMODEL).replace("ENDCALC", "@CHARTLINE( 'Costs', , , 'C', C); ENDCALC"));
    bool shown = false, tip = false, busy = false;
    answer("TALMO Error Message", [&](QDialog& refusal) {
      busy = textOf(refusal).contains("busy");
      refusal.accept();
    });
    // The pick below doesn't return before the run ends. What is to happen meanwhile comes from a
    // timer, which the event loop serves during the run.
    QTimer watch;
    connect(&watch, &QTimer::timeout, this, [&] {
      auto* chart = qobject_cast<ChartWindow*>(mainWindow().top());
      if (chart && !session().isFree()) {
        // Stopped first, as the refusal opened below has an event loop of its own, in which the
        // timer would fire again.
        watch.stop();
        shown = true;
        chart->grab();
        // The height of the line in the middle of the chart isn't known, so that column is
        // searched in steps of 4 pixels until a tip is found.
        for (int y = 0; y < chart->height() && !tip; y += 4)
          tip = !chart->tipAt({chart->width() / 2, y}).isEmpty();
        chart->parentWidget()->close();
        // This has to come before the interrupt: the options are refused because the engine is
        // busy.
        pick("TALMO|Options");
        session().interrupt();
      }
    });
    watch.start(50);
    pick("TALMO|Solve");
    QVERIFY(shown && tip);
    QVERIFY(busy);
    QVERIFY(text(window("Solution Report - TALMO1")).contains("A user interrupt occurred."));
  }

  void drawsAllTwelve() {
    start({EXAMPLES "/charts.tmt"});
    pick("TALMO|Solve");
    int count = 0;
    for (Document* document : mainWindow().documents())
      if (auto* chart = qobject_cast<ChartWindow*>(document)) {
        QCOMPARE(chart->message(), CHART_FINE);
        chart->resize(700, 480);
        picture(*chart, QString("example-%1").arg(++count));
      }
    QCOMPARE(count, 13);
  }

  void refusesWhatMakesNoChart() {
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) { state.options.ERRDLG = 0; }));
    const std::pair<const char*, const char*> refused[] = {{"@CHARTSURFACE( 'T', , , , , X, X)", "331"},
                                                           {"@CHARTCURVE( 'T', , , 'L', X)", "331"},
                                                           {"@CHARTBAR( 'T', , , 'L', 5)", "331"},
                                                           {"@CHART( 'X', 'CAKE')", "330"}};
    for (const auto& [statement, number] : refused) {
      // 9 * 111 is 999, a number that the model's text doesn't contain. If it isn't in the report,
      // CALC has stopped at the refused statement.
      type(QString("SETS: S /A, B/: X; ENDSETS DATA: X = 1 2; ENDDATA\nCALC: %1; @WRITE( 9 * 111); ENDCALC")
               .arg(statement));
      QVERIFY(!solveAndFind());
      Document* report = window("Solution Report - TALMO1");
      QVERIFY2(text(report).contains(QString("[Error Code:  %1]").arg(number)), qPrintable(text(report)));
      QVERIFY(!text(report).contains("999"));
      report->parentWidget()->close();
      // The next round types into the top window, so the model must be in front again.
      QTRY_VERIFY(topModel());
    }
  }
};

GUI_TEST(ChartTest)
#include "chart_test.moc"
